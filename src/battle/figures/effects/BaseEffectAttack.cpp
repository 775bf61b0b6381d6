/*
 * Makes the effects of attacks and runs their life from the pool and back. A factory method finds
 * the starting point, takes an object and calls Init; Begin then refreshes the targets and hands
 * over to OnInit, and Completed returns the object and calls back. `_playing` lets an effect end
 * only once, and `_use` tells its present use from earlier ones, since pooled objects serve again.
 * Derived classes get the aim, the hits and the camera's movement from the helpers at the end.
 */
#include "battle/figures/effects/BaseEffectAttack.h"

#include "battle/board/BattleBoard.h"
#include "battle/figures/effects/MakeEffect.h"
#include "battle/figures/units/GameHero.h"
#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/core/Surely.h"
#include "engine/sound/AudioSource.h"

#include <utility>

AUTHORED(BaseEffectAttack, Component, Name, DestroyDelayAfterComplete, PositionOnAttacker, TrackCam);

namespace {

constexpr glm::vec3 AboveAttacker{0, 1, 0}, AboveTarget{0, 1.5F, 0};
constexpr double BetweenHits = 0.1, CameraWaits = 0.25;

// Prefers the hero's own point. Without one, a target at (2, 0, 3) is aimed at 1.5 higher, at (2,
// 1.5, 3).
glm::vec3 PointOf(const GameHero& hero, const engine::Ref<engine::Object>& point, glm::vec3 otherwise) {
    return point ? point->Transform().Position() : hero.Host().Transform().Position() + otherwise;
}

void AimAt(AttackRecord::TargetAttack& entry, GameHero& hero) {
    entry.TargetHero = hero;
    entry.TargetPosition = PointOf(hero, hero.RangeTarget, AboveTarget);
}

}  // namespace

// ---- making effects ---------------------------------------------------------------------------------------

BaseEffectAttack* BaseEffectAttack::Instantiate(const engine::Object& source, GameHero& attacker,
                                                const AttackPointer& attack, Callback finished) {
    const auto* effect = source.Get<BaseEffectAttack>();
    const bool above = effect && effect->PositionOnAttacker;
    const glm::vec3 origin =
        PointOf(attacker, above ? engine::Ref<engine::Object>() : attacker.RangeOrigin, AboveAttacker);
    return Instantiate(source, &attacker, origin, attack, std::move(finished));
}

BaseEffectAttack* BaseEffectAttack::Instantiate(const engine::Object& source, GameHero* attacker,
                                                glm::vec3 origin, const AttackPointer& attack,
                                                Callback finished) {
    BaseEffectAttack* effect = InstantiateOrSpawn(source, origin);
    // Without an effect, `finished` is not called, and the caller gets null.
    if (effect) effect->Init(attacker, origin, attack, {}, std::move(finished));
    return effect;
}

BaseEffectAttack* BaseEffectAttack::InstantiateNonAttack(const engine::Object& source, GameHero& attacker,
                                                         GameHero& target, Callback finished) {
    const glm::vec3 origin = PointOf(attacker, attacker.RangeOrigin, AboveAttacker);
    // There is no attack to take targets from, so one entry is made up. As Attack stays null,
    // Strike does nothing with it.
    const auto entry = std::make_shared<AttackRecord::TargetAttack>();
    entry->TargetID = target.HeroID;
    AimAt(*entry, target);
    BaseEffectAttack* effect = InstantiateOrSpawn(source, origin);
    if (effect) effect->Init(&attacker, origin, nullptr, {entry}, std::move(finished));
    return effect;
}

BaseEffectAttack* BaseEffectAttack::InstantiateOrSpawn(const engine::Object& source, glm::vec3 position) {
    engine::Object& object = MakeEffect(source, position);
    auto* effect = object.Get<BaseEffectAttack>();
    if (effect) return effect;
    engine::LogError("\"" + source.Name() + "\" is no effect of an attack");
    engine::Pool::Return(object);
    return nullptr;
}

// ---- the life of an effect --------------------------------------------------------------------------------

void BaseEffectAttack::Init(GameHero*, glm::vec3 origin, const AttackPointer& attack,
                            const AttackRecord::Entries& targets, Callback finished) {
    Origin = origin;
    Attack = attack;
    TargetAttacks = targets.empty() && attack ? attack->TargetAttacks : targets;
    // A pooled object may still hold the aim of an earlier InitPart.
    _aim.reset();
    Begin(TrackCam, std::move(finished));
}

void BaseEffectAttack::InitPart(glm::vec3 origin, glm::vec3 aim, const AttackPointer& attack,
                                const AttackRecord::Entries& targets, Callback finished) {
    Origin = origin;
    Attack = attack;
    TargetAttacks = targets;
    _aim = aim;
    Begin(TrackCam && !targets.empty(), std::move(finished));
}

void BaseEffectAttack::Begin(bool tracked, Callback finished) {
    _finishedCallback = std::move(finished);
    _playing = true;
    // Calls that InThisUse wrapped for an earlier use no longer match from here on.
    ++_use;
    Host().Transform().SetPosition(Origin);
    const BattleBoard& board = BattleBoard::Instance();
    // Targets are looked up anew, so the aim is where they stand now. An entry with a negative
    // number gets no hero here and keeps the position it came with.
    for (const AttackRecord::Entry& entry : TargetAttacks)
        if (GameHero* hero = entry->TargetID >= 0 ? board.GetHero(entry->TargetID) : nullptr)
            AimAt(*entry, *hero);
    // A unit that has left the board has no place at which an effect could arrive.
    std::erase_if(TargetAttacks,
                  [](const auto& entry) { return entry->TargetID >= 0 && !entry->TargetHero; });
    // An effect on an object that is off ends without OnInit, but still calls back.
    if (!Host().IsActiveInTree()) {
        Completed();
        return;
    }
    OnInit();
    // The board owns the camera's routine, which may outlast a short effect.
    engine::Object* place = board.EffectPlace();
    // A hero who hits several targets has them all in view already.
    const bool isForMany = Attack && Attack->TargetAttacks.size() > 1;
    if (tracked && place && !isForMany) engine::StartRoutineFor(*place, CamToTarget());
}

void BaseEffectAttack::Completed() {
    if (!std::exchange(_playing, false)) return;
    engine::Pool::Return(Host(), DestroyDelayAfterComplete);  // the pool takes it back in a later frame
    if (const Callback finished = std::exchange(_finishedCallback, nullptr)) finished();
}

void BaseEffectAttack::OnDisabled() {
    // An effect that is switched off midway goes back without calling `finished`. After Completed
    // the flag is already down, so the object is not returned twice.
    if (!std::exchange(_playing, false)) return;
    _finishedCallback = nullptr;
    engine::Pool::Return(Host());
}

void BaseEffectAttack::OnTakenBack() {
    _playing = false;
    _finishedCallback = nullptr;
    Attack = nullptr;
    TargetAttacks.clear();
    SetOn(true);  // parts of a volley are switched off until they fly
    if (_muted) _muted->SetOn(true);
    _muted = nullptr;
}

void BaseEffectAttack::Mute() {
    _muted = Host().Get<engine::AudioSource>();
    if (_muted) _muted->SetOn(false);
}

BaseEffectAttack::Callback BaseEffectAttack::InThisUse(Callback call) {
    // The number is copied now: a call wrapped in use 3 does nothing once the object plays as use
    // 4.
    return engine::Surely(*this, [this, use = _use, call = std::move(call)] {
        if (_playing && use == _use) call();
    });
}

// ---- what derived classes use -----------------------------------------------------------------------------

glm::vec3 BaseEffectAttack::AimPoint() const {
    // The order matters: a part's own aim, then the attacked tile, then the first target, and the
    // origin if there is nothing else.
    if (_aim) return *_aim;
    if (Attack && Attack->TargetPosition)
        return BattleBoard::Instance().TilePosition(*Attack->TargetPosition) + AboveTarget;
    return TargetAttacks.empty() ? Origin : TargetAttacks.front()->TargetPosition;
}

void BaseEffectAttack::FaceAwayFrom(glm::vec3 point) {
    engine::Transform& place = Host().Transform();
    // Mirrors the point: from (3, 0, 0), away from (1, 0, 0) means looking at (5, 0, 0).
    place.LookAt(2.0F * place.Position() - point);
}

// An error in a hit must not keep the battle waiting.
void BaseEffectAttack::Strike(AttackRecord::TargetAttack& entry) const {
    if (Attack) engine::Guard("a hit", [&] { GameHero::Strike(entry); });
}

engine::Routine BaseEffectAttack::StrikeInTurn() {
    if (!Attack) co_return;
    // A copy, because OnTakenBack may clear the list during a pause.
    const AttackRecord::Entries entries = TargetAttacks;
    for (size_t i = 0; i < entries.size(); ++i) {
        // Only later hits wait, so three targets are struck at about 0, 0.1 and 0.2 seconds.
        if (i > 0) co_await engine::Seconds(BetweenHits);
        Strike(*entries[i]);
    }
}

engine::Routine BaseEffectAttack::CamToTarget() { co_await engine::NextFrame(); }

engine::Routine BaseEffectAttack::ShowSoon(glm::vec3 point) {
    // Nothing below reads a member of the effect, so the camera's move does not depend on how long
    // the effect lasts.
    co_await engine::Seconds(CameraWaits);
    BattleBoard::Instance().MakeVisible(point, nullptr);
}
