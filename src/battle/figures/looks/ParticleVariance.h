#pragma once
#include "engine/core/Component.h"

#include <glm/vec2.hpp>

namespace engine {
class ParticlePlayer;
}

// Lets the particles on the same object rise and sink unevenly: smoke in the wind. The random values differ
// between devices.
// No asset uses it yet.
class ParticleVariance : public engine::Component {
  public:
    // Ranges of random values: the seconds between two changes, and the new gravity.
    glm::vec2 Speed{0}, Gravity{0};

    void OnCreated() override;
    void OnFrame() override;

  private:
    engine::Ref<engine::ParticlePlayer> _ps{};
    float _timer = 0;
};
