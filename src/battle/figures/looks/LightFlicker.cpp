/*
 * Varies the range of a light along a sine wave whose pace, and optionally the light's position,
 * change at random moments. _speed is the countdown to the next change, and _timeOffset is the
 * pace.
 */
#include "battle/figures/looks/LightFlicker.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/data/Random.h"
#include "engine/scene/Light.h"

#include <cmath>

AUTHORED(LightFlicker, Component, BaseRange, Amplitude, RandomRange, RandomOffset, RandomPositionRange);

void LightFlicker::StayHere() { _basePosition = Host().Transform().Position(); }

void LightFlicker::OnFrame() {
    _speed -= engine::Clock::Delta();
    if (_speed < 0) ChangePace();
    // The pace multiplies the whole time, so a new pace also makes the wave jump.
    const auto wave = static_cast<float>(std::sin(engine::Clock::Time() * _timeOffset));
    if (auto* light = Host().Get<engine::Light>()) light->Range = BaseRange * (1 + Amplitude * wave);
}

void LightFlicker::ChangePace() {
    _speed = engine::Random::Float(0.01f, RandomRange);
    _timeOffset = 1 + engine::Random::Float(0, RandomOffset);
    // Starts from the remembered position, not the current one, so that the light doesn't wander
    // off.
    if (RandomPositionRange > 0)
        Host().Transform().SetPosition(_basePosition + engine::Random::Float(0, RandomPositionRange));
}
