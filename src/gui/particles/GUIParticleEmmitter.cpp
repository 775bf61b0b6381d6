/*
 * Copies the template to random places in its own rectangle, at a set rate, and destroys each copy
 * when its life is over.
 */
#include "gui/particles/GUIParticleEmmitter.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/data/Random.h"
#include "engine/ui/Image.h"
#include "gui/particles/GUIParticle.h"

AUTHORED(GUIParticleEmmitter, Component, ParticleTemplate, EmitRate, LockToImage, EmitEnabled, EmitParticle);

bool GUIParticleEmmitter::MayEmit() const {
    return EmitEnabled && EmitRate > 0 &&
           (!LockToImage || (LockToImage->IsWorking() && LockToImage->Color().A > 0));
}

void GUIParticleEmmitter::OnFrame() {
    if (!MayEmit()) return;
    _lastEmit += engine::Clock::UnscaledDelta();
    // At a rate of 10, a particle is due after 0.1 seconds; MayEmit has already ruled out a rate
    // of 0.
    if (_lastEmit < 1 / EmitRate) return;
    _lastEmit = 0;
    EmitParticle();
}

void GUIParticleEmmitter::EmitParticle() {
    engine::Object& copy = engine::Copy(ParticleTemplate->Host(), &Host());
    copy.Transform().SetLocalScale(1);
    const glm::vec2 size = Host().Rect()->Size();
    const glm::vec2 place(engine::Random::Float(0, size.x), engine::Random::Float(0, size.y));
    // Counts the place from the middle of the rectangle: in one of 200 by 100, (150, 20) becomes
    // (50, -30).
    copy.Get<GUIParticle>()->Init(this, place - size / 2.f, {0, 1});
}

void GUIParticleEmmitter::ParticleCompleted(GUIParticle& particle) { engine::Destroy(particle.Host()); }
