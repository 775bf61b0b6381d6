#pragma once
#include "engine/core/Component.h"

#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>

// How the camera shakes: back and forth over a distance and an angle, each time a little less.
struct Shaking {
    glm::vec3 Distance{0.05F, 0.1F, 0.05F};
    glm::vec3 Rotation{1, 0.5F, 0.5F};  // degrees
    float Speed = 60;                   // in tenths: 60 are 6 shakes a second
    float Decrease = 0.5F;              // factor from one shake to the next
    int32_t Shakes = 8;
};

// Shakes the main camera, on which it lies. The camera returns to its place when the shake ends or is
// replaced, or when this component is switched off.
class CameraShake : public engine::Component {
  public:
    glm::vec3 Distance = Shaking().Distance, Rotation = Shaking().Rotation;
    float Speed = Shaking().Speed, Decrease = Shaking().Decrease;
    int32_t Shakes = Shaking().Shakes;

    void StartShake() { StartShake({Distance, Rotation, Speed, Decrease, Shakes}); }
    void StartShake(const Shaking& shaking);  // replaces a running shake
    bool IsShaking() const { return _isShaking; }
    static CameraShake* OfMainCamera();  // null if the main camera has none

    void OnLateFrame() override;
    void OnDisabled() override { Stop(); }

  private:
    void Stop();

    Shaking _shaking{};
    bool _isShaking = false;
    float _time = 0;
    glm::vec3 _place{0};
    glm::quat _turn{1, 0, 0, 0};
};

// Shakes the main camera `Delay` seconds after its object has started.
// No asset uses it yet.
class ShakeTimer : public engine::Component {
  public:
    float Delay = 0;
    glm::vec3 ShakeDistance{0.05F, 0.1F, 0.05F};
    glm::vec3 RotationAmount{0};  // degrees
    float ShakeSpeed = 60;
    float DecreaseMultiplier = 0.5F;
    int32_t NumberOfShakes = 8;
    bool ShakeOnEnable = false;  // also shakes each time that the object is switched on

    void OnStarted() override { Schedule(); }
    void OnEnabled() override {
        if (ShakeOnEnable) Schedule();
    }

  private:
    void Schedule();
};
