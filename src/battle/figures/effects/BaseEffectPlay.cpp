#include "battle/figures/effects/BaseEffectPlay.h"

#include "battle/board/BattleBoard.h"
#include "battle/figures/units/GameHero.h"
#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"

#include <utility>

AUTHORED(BaseEffectPlay, Component, CompletionTime, DestroyTime);

BaseEffectPlay* BaseEffectPlay::InstantiatePlayEffect(const engine::Object& source, GameHero& hero,
                                                      Callback done) {
    engine::Object& object = engine::Copy(source, BattleBoard::Instance().EffectPlace());
    object.Transform().SetPosition(hero.Host().Transform().Position());
    auto* effect = object.Get<BaseEffectPlay>();
    if (effect) effect->Play(hero, std::move(done));
    return effect;
}

void BaseEffectPlay::Play(GameHero& hero, Callback done) {
    _hero = hero;
    _callback = std::move(done);
    _timeDestroy = engine::Clock::Time() + DestroyTime;
    engine::StartRoutineFor(*this, DoPlay());
}

engine::Routine BaseEffectPlay::DoPlay() {
    co_await engine::Seconds(CompletionTime);
    EffectCompleted();
    const double left = _timeDestroy - engine::Clock::Time();
    if (left > 0) co_await engine::Seconds(left);
    engine::Pool::Return(Host());
}

void BaseEffectPlay::EffectCompleted() {
    if (const Callback done = std::exchange(_callback, nullptr)) done();
}

void BaseEffectPlay::OnStarted() {}
void BaseEffectPlay::OnTakenBack() { _callback = nullptr; }
