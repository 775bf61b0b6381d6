/*
 * Swings the camera around the local pose it had when the shake began. StartShake saves that pose,
 * OnLateFrame writes it back with a fading sine on top, and Stop restores it. ShakeTimer starts
 * such a shake on the main camera after a delay.
 */
#include "foundation/scene/CameraShake.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/scene/Camera.h"

#include <cmath>
#include <glm/gtc/constants.hpp>

AUTHORED(CameraShake, Component, Distance, Rotation, Speed, Decrease, Shakes);
AUTHORED(ShakeTimer, Component, Delay, ShakeDistance, RotationAmount, ShakeSpeed, DecreaseMultiplier,
         NumberOfShakes, ShakeOnEnable);

CameraShake* CameraShake::OfMainCamera() {
    const engine::Camera* camera = engine::Camera::Main();
    return camera ? camera->Host().Get<CameraShake>() : nullptr;
}

void CameraShake::StartShake(const Shaking& shaking) {
    // Puts the camera back first; otherwise a shake that replaces a running one would save a
    // displaced pose as the resting place.
    Stop();
    if (shaking.Shakes < 1 || shaking.Speed <= 0) return;
    _shaking = shaking;
    _place = Host().Transform().LocalPosition();
    _turn = Host().Transform().LocalRotation();
    _time = 0;
    _isShaking = true;
}

void CameraShake::Stop() {
    if (!std::exchange(_isShaking, false)) return;
    Host().Transform().SetLocalPosition(_place);
    Host().Transform().SetLocalRotation(_turn);
}

void CameraShake::OnLateFrame() {
    if (!_isShaking) return;
    _time += engine::Clock::Delta();
    // Counts shakes as a fraction: at Speed 60 it grows by 6 a second, so 8 shakes end after about
    // 1.33 seconds.
    const float shake = _time * _shaking.Speed / 10;
    if (shake >= static_cast<float>(_shaking.Shakes)) return Stop();
    // The whole part sets the damping and the rest the place in the swing: with Decrease 0.5,
    // shake 2.25 gives 0.5² * 1 = 0.25.
    const float strength =
        std::pow(_shaking.Decrease, std::floor(shake)) * std::sin(shake * glm::two_pi<float>());
    Host().Transform().SetLocalPosition(_place + _turn * (_shaking.Distance * strength));
    Host().Transform().SetLocalRotation(_turn * engine::FromAngles(_shaking.Rotation * strength));
}

void ShakeTimer::Schedule() {
    CallLater(static_cast<double>(Delay), [this] {
        if (CameraShake* shake = CameraShake::OfMainCamera())
            shake->StartShake(
                {ShakeDistance, RotationAmount, ShakeSpeed, DecreaseMultiplier, NumberOfShakes});
    });
}
