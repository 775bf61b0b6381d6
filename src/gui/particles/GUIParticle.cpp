/*
 * Moves, turns, scales and colours one picture, with values drawn at random in Init, until its
 * lifetime ends. An emitter calls Init right after copying it; a particle without an emitter
 * initialises itself in OnStarted and repeats. OnFrame advances the time first, then either
 * updates the picture or ends it in Die.
 */
#include "gui/particles/GUIParticle.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/data/Random.h"
#include "engine/ui/Image.h"
#include "gui/particles/GUIParticleEmmitter.h"

#include <glm/geometric.hpp>

AUTHORED(GUIParticle, Component, LifetimeMin, LifetimeMax, SpeedMin, SpeedMax, SizeMin, SizeMax,
         RotationSpeedMin, RotationSpeedMax, ColorOverLifetime, SpeedOverLifetime, SizeOverLifetime);

void GUIParticle::Init(GUIParticleEmmitter* emitter, glm::vec2 position, glm::vec2 direction) {
    _emitter = emitter;
    _image = Host().Get<engine::Image>();
    _startPos = position;
    // The direction must not be zero, since normalising it would divide by 0.
    _direction = glm::normalize(direction);
    Host().Rect()->SetAnchoredPosition(position);
    _time = 0;
    _lifetime = engine::Random::Float(LifetimeMin, LifetimeMax);
    _speed = engine::Random::Float(SpeedMin, SpeedMax);
    _size = engine::Random::Float(SizeMin, SizeMax);
    _rotationSpeed = engine::Random::Float(RotationSpeedMin, RotationSpeedMax);
}

void GUIParticle::OnStarted() {
    if (!_emitter) Init(nullptr, Host().Rect()->AnchoredPosition(), {0, 1});
    UpdateForTime(0);
}

void GUIParticle::OnFrame() {
    _time += engine::Clock::UnscaledDelta();
    if (_time < _lifetime)
        UpdateForTime(engine::Clock::UnscaledDelta());
    else
        Die();
}

void GUIParticle::UpdateForTime(float deltaTime) {
    // A lifetime of 0 counts as complete, which avoids a division by 0. After 0.5 of 2 seconds the
    // part is 0.25, and the curves and the gradient are read there.
    const float part = _lifetime > 0 ? _time / _lifetime : 1;
    const auto factor = [part](const engine::Curve& curve) { return curve.IsEmpty() ? 1 : curve.At(part); };
    engine::RectTransform& place = *Host().Rect();
    place.SetAnchoredPosition(place.AnchoredPosition() +
                              _direction * (factor(SpeedOverLifetime) * _speed * deltaTime));
    place.SetLocalScale(factor(SizeOverLifetime) * _size);
    place.SetLocalRotation(place.LocalRotation() * engine::FromAngles({0, 0, _rotationSpeed * deltaTime}));
    if (_image) _image->SetColor(ColorOverLifetime.At(part));
}

void GUIParticle::Die() {
    if (_emitter) {
        _emitter->ParticleCompleted(*this);
        return;
    }
    // Only time and place start over; speed, size, lifetime and the rotation reached so far are
    // kept.
    _time = 0;
    Host().Rect()->SetAnchoredPosition(_startPos);
}
