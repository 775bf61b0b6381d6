#pragma once
#include "engine/core/Component.h"

#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>

// A trembling camera: it moves back and forth over a distance and an angle, each time a little less.
struct Shaking {
    glm::vec3 Distance{0.05F, 0.1F, 0.05F};
    glm::vec3 Rotation{1, 0.5F, 0.5F};  // degrees
    float Speed = 60;                   // tenths of a shake in a second
    float Decrease = 0.5F;              // factor from one shake to the next
    int32_t Shakes = 8;
};

// On the main camera. Its place is restored at the end, also by a new shake and when it is switched off.
class CameraShake : public engine::Component {
  public:
    glm::vec3 Distance = Shaking().Distance, Rotation = Shaking().Rotation;
    float Speed = Shaking().Speed, Decrease = Shaking().Decrease;
    int32_t Shakes = Shaking().Shakes;

    void StartShake() { StartShake({Distance, Rotation, Speed, Decrease, Shakes}); }
    void StartShake(const Shaking& shaking);  // replaces one that runs
    bool IsShaking() const { return _isShaking; }
    static CameraShake* OfMainCamera();  // or none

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

// Shakes the main camera a while after its object has come.
class ShakeTimer : public engine::Component {
  public:
    float Delay = 0;
    glm::vec3 ShakeDistance{0.05F, 0.1F, 0.05F};
    glm::vec3 RotationAmount{0};  // degrees
    float ShakeSpeed = 60;
    float DecreaseMultiplier = 0.5F;
    int32_t NumberOfShakes = 8;
    bool ShakeOnEnable = false;  // each time, not only the first

    void OnStarted() override { Schedule(); }
    void OnEnabled() override {
        if (ShakeOnEnable) Schedule();
    }

  private:
    void Schedule();
};
