#pragma once
#include "engine/core/Color.h"
#include "engine/core/Component.h"

#include <glm/vec2.hpp>
#include <memory>
#include <vector>

namespace engine {
class Sound;
}

// Lightning: now and then the whole scene has another light for a moment.
class AmbientLightFlicker : public engine::Component {
  public:
    engine::Color TargetColor{};
    float TargetIntensity = 0;
    float InitialDelay = 0;                               // seconds
    glm::vec2 RandomInterval{0}, RandomDuration{0};       // seconds: the least and the most
    std::vector<std::shared_ptr<engine::Sound>> Sound{};  // one of these plays with each flash

    void OnStarted() override;
    void OnFrame() override;
    void OnDisabled() override;  // ends a flash: the usual light returns

  private:
    void Flash();
    void Restore();

    engine::Color _origColor{};
    float _origIntensity = 0;
    bool _startState = true;  // the next change is a flash
    float _timer = 0;
};
