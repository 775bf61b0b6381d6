#pragma once
#include "engine/core/Component.h"

#include <vector>

namespace engine {
class ParticlePlayer;
}

// Plays particles while this component is switched on. Clips switch it on and off.
// No asset uses it yet.
class ParticleSystemAnimator : public engine::Component {
  public:
    std::vector<engine::Ref<engine::ParticlePlayer>> ParticleSystems{};

    void OnEnabled() override;
    void OnDisabled() override;
};
