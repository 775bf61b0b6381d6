/*
 * Starts the particles at a random point of their duration, so that copies don't run in step, then
 * draws a new gravity at random intervals.
 */
#include "battle/figures/looks/ParticleVariance.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/data/Random.h"
#include "engine/scene/ParticlePlayer.h"

AUTHORED(ParticleVariance, Component, Speed, Gravity);

void ParticleVariance::OnCreated() {
    _ps = Host().Get<engine::ParticlePlayer>();
    if (_ps) _ps->SetTime(engine::Random::Float(0, _ps->Duration));
}

void ParticleVariance::OnFrame() {
    _timer -= engine::Clock::Delta();
    // The timer starts at 0, so the first gravity is drawn almost at once.
    if (_timer >= 0 || !_ps) return;
    _ps->Gravity = engine::Random::Float(Gravity.x, Gravity.y);
    _timer = engine::Random::Float(Speed.x, Speed.y);
}
