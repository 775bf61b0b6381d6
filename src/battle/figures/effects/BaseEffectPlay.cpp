/*
 * Plays a pooled effect at a hero and calls back before the effect has faded. Play stores the
 * callback and the end time, then DoPlay waits, completes and returns the object to the pool.
 * Whatever ends the effect early clears the callback, so completion must come before the return.
 */
#include "battle/figures/effects/BaseEffectPlay.h"

#include "battle/figures/effects/MakeEffect.h"
#include "battle/figures/units/GameHero.h"
#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"

#include <utility>

AUTHORED(BaseEffectPlay, Component, CompletionTime, DestroyTime);

BaseEffectPlay* BaseEffectPlay::InstantiatePlayEffect(const engine::Object& source, GameHero& hero,
                                                      Callback done) {
    engine::Object& object = MakeEffect(source, hero.Host().Transform().Position());
    auto* effect = object.Get<BaseEffectPlay>();
    if (effect) {
        effect->Play(hero, std::move(done));
        return effect;
    }
    engine::LogError("\"" + source.Name() + "\" is no effect of a played card");
    // Without the component nothing would ever end this copy, so it goes back at once.
    engine::Pool::Return(object);
    return nullptr;
}

void BaseEffectPlay::Play(GameHero& hero, Callback done) {
    _hero = hero;
    _callback = std::move(done);
    _timeDestroy = engine::Clock::Time() + DestroyTime;
    // An object that is not active cannot play the routine, so the effect completes and goes back
    // immediately.
    if (Host().IsActiveInTree()) {
        engine::StartRoutineFor(*this, DoPlay());
        return;
    }
    EffectCompleted();
    engine::Pool::Return(Host());
}

engine::Routine BaseEffectPlay::DoPlay() {
    co_await engine::Seconds(CompletionTime);
    engine::Guard("a played card", [this] { EffectCompleted(); });
    // Both times count from the start: with CompletionTime 1 and DestroyTime 3 about 2 seconds are
    // left. If DestroyTime is the shorter, there is no second wait.
    const double left = _timeDestroy - engine::Clock::Time();
    if (left > 0) co_await engine::Seconds(left);
    engine::Pool::Return(Host());
}

void BaseEffectPlay::EffectCompleted() {
    // The field is emptied before the call, so the callback may start a new Play without losing
    // its new callback.
    if (const Callback done = std::exchange(_callback, nullptr)) done();
}

void BaseEffectPlay::OnDisabled() {
    _callback = nullptr;
    engine::Pool::Return(Host());
}

void BaseEffectPlay::OnTakenBack() { _callback = nullptr; }
