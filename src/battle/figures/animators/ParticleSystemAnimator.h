#pragma once
#include "engine/core/Component.h"

#include <vector>

namespace engine {
class ParticlePlayer;
}

// Its particles play while it is switched on: clips switch it.
class ParticleSystemAnimator : public engine::Component {
  public:
    std::vector<engine::Ref<engine::ParticlePlayer>> ParticleSystems{};

    void OnEnabled() override;
    void OnDisabled() override;
};
