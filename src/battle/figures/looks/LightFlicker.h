#pragma once
#include "engine/core/Component.h"

#include <glm/vec3.hpp>

// Lets the light on the same object flicker like a flame.
class LightFlicker : public engine::Component {
  public:
    float BaseRange = 0, Amplitude = 0;  // the light's range in units, and the share of it that flickers
    float RandomRange = 0;               // the most seconds between two changes of pace
    float RandomOffset = 0;              // the pace is random, from 1 to 1 + RandomOffset radians a second
    float RandomPositionRange = 0;

    void OnStarted() override { StayHere(); }  // the light may have been moved since it was created
    void OnEnabled() override { StayHere(); }
    void OnFrame() override;

  private:
    void StayHere();
    void ChangePace();

    float _speed = 0, _timeOffset = 0;
    glm::vec3 _basePosition{0};
};
