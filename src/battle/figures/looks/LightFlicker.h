#pragma once
#include "engine/core/Component.h"

#include <glm/vec3.hpp>

// Lets the light on the same object flicker like a flame.
class LightFlicker : public engine::Component {
  public:
    float BaseRange = 0, Amplitude = 0;  // of the light, and the part by which it changes
    float RandomRange = 0;               // seconds, at most, until it flickers at another pace
    float RandomOffset = 0;              // how much faster, at most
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
