#include "battle/figures/effects/BaseEffectAttack.h"

#include "battle/board/BattleBoard.h"
#include "battle/figures/units/GameHero.h"
#include "engine/authored/Registry.h"

#include <utility>

AUTHORED(BaseEffectAttack, Component, Name, DestroyDelayAfterComplete, PositionOnAttacker, TrackCam);

BaseEffectAttack* BaseEffectAttack::Instantiate(const engine::Object& source, GameHero& attacker,
                                                const AttackPointer& attack, Callback finished) {
    return Instantiate(source, &attacker, attacker.Host().Transform().Position() + glm::vec3(0, 1, 0), attack,
                       std::move(finished));
}

BaseEffectAttack* BaseEffectAttack::Instantiate(const engine::Object& source, GameHero* attacker,
                                                glm::vec3 origin, const AttackPointer& attack,
                                                Callback finished) {
    BaseEffectAttack* effect = InstantiateOrSpawn(source, origin);
    if (effect) effect->Init(attacker, origin, attack, {}, std::move(finished));
    return effect;
}

BaseEffectAttack* BaseEffectAttack::InstantiateNonAttack(const engine::Object& source, GameHero& attacker,
                                                         GameHero& target, Callback finished) {
    const glm::vec3 origin = attacker.Host().Transform().Position() + glm::vec3(0, 1, 0);
    const auto entry = std::make_shared<AttackRecord::TargetAttack>();
    entry->TargetID = target.HeroID;
    BaseEffectAttack* effect = InstantiateOrSpawn(source, origin);
    if (effect) effect->Init(&attacker, origin, nullptr, {entry}, std::move(finished));
    return effect;
}

BaseEffectAttack* BaseEffectAttack::InstantiateOrSpawn(const engine::Object& source, glm::vec3 position) {
    engine::Object& object = engine::Copy(source, BattleBoard::Instance().EffectPlace());
    object.Transform().SetPosition(position);
    return object.Get<BaseEffectAttack>();
}

void BaseEffectAttack::Init(GameHero*, glm::vec3 origin, const AttackPointer& attack,
                            const AttackRecord::Entries& targets, Callback finished) {
    Origin = origin;
    Attack = attack;
    TargetAttacks = targets.empty() && attack ? attack->TargetAttacks : targets;
    _finishedCallback = std::move(finished);
    OnInit();
}

void BaseEffectAttack::Completed() {
    if (const Callback finished = std::exchange(_finishedCallback, nullptr)) finished();
    engine::Pool::Return(Host(), DestroyDelayAfterComplete);
}

void BaseEffectAttack::Despawn() { engine::Pool::Return(Host()); }

engine::Routine BaseEffectAttack::CamToTarget() { co_await engine::NextFrame(); }

void BaseEffectAttack::OnStarted() {}
void BaseEffectAttack::OnDisabled() {}
void BaseEffectAttack::OnTakenBack() { _finishedCallback = nullptr; }
