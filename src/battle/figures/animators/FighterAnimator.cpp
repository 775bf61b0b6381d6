/*
 * Walks a fighter from point to point in OnFrame, and runs swings and teleports as routines. Move,
 * Knockback and Teleport each begin with StopWay, which ends the former movement and still has its
 * callback answered, so that two movements do not compete for the unit's position. If the fighter
 * is disabled, OnDisabled takes a walk or a teleport to its destination at once, whereas a swing
 * runs on. Derived classes supply the poses.
 */
#include "battle/figures/animators/FighterAnimator.h"

#include "battle/board/BattleBoard.h"
#include "battle/figures/units/GameUnit.h"
#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Surely.h"
#include "engine/core/Tween.h"
#include "foundation/look/EffectConfig.h"
#include "state/player/GameOptions.h"

#include <utility>

AUTHORED(FighterAnimator, HeroAnimator, AttackSoundTime, AttackHitTime, AttackEndTime);

namespace {

constexpr float VanishedSeconds = 0.7F;
constexpr float PatientSeconds = 0.2F;  // real seconds that a swing waits before the loading sign shows

}  // namespace

void FighterAnimator::InterruptAndIdle() {
    // Emptied before StopWay, which would otherwise hand the callback to Surely to be called.
    _moveCallback = nullptr;
    StopWay();
    if (_swing.IsRunning()) {
        _swing.Stop();
        // The swing may have been stopped while it waited frozen for the server, and its own
        // release would then not come.
        FreezeSwing(false);
    }
    ShowStand();
}

void FighterAnimator::TurnTo(glm::vec3 point) const {
    // A point at the fighter's own place gives no direction to look in.
    if (glm::distance(point, Unit().Transform().Position()) < 0.001F) return;
    // Looks at a point as high as the anchor, so that the figure does not tilt.
    const engine::Object* anchor = GameUnit ? GameUnit->Anchor.Get() : nullptr;
    Anchor().Transform().LookAt(anchor ? point + anchor->Transform().LocalPosition() : point);
}

// ---- moving -----------------------------------------------------------------------------------------------

void FighterAnimator::Move(const std::vector<glm::vec3>& destinations, Callback done) {
    StopWay();
    CurrentState = AnimationState::Move;
    _runSpeedReal = RunSpeed * GameOptions::GetAnimationSpeed(1.2F, 1.6F);
    if (destinations.empty()) return Call(done);
    _destinations = destinations;
    _destinationIndex = 0;
    // With no frames to walk in, or no speed, the fighter passes through all points now and the
    // callback comes before Move returns.
    if (IsOff() || _runSpeedReal <= 0) {
        FinishWay();
        return Call(done);
    }
    _moveCallback = std::move(done);
    ShowWalk();
}

void FighterAnimator::OnFrame() {
    if (CurrentState != AnimationState::Move || _destinationIndex < 0) return;
    const glm::vec3 goal = _destinations[static_cast<size_t>(_destinationIndex)];
    TurnTo(goal);
    engine::Transform& place = Unit().Transform();
    const glm::vec3 next =
        engine::MoveTowards(place.Position(), goal, _runSpeedReal * engine::Clock::Delta());
    place.SetPosition(next);
    // The index rises only when a point is reached. With three points, reaching the second makes
    // it 2 and the walk goes on; reaching the third makes it 3 and the code below ends the walk.
    if (next != goal || ++_destinationIndex < static_cast<int>(_destinations.size())) return;
    _destinationIndex = -1;
    CurrentState = AnimationState::None;
    ShowStand();
    // The field is emptied and the walk closed before the call, so the callback can start a new
    // Move without its data being overwritten here.
    Call(std::exchange(_moveCallback, nullptr));
}

void FighterAnimator::Knockback(glm::vec3 destination, Callback done) {
    StopWay();
    CurrentState = AnimationState::Knockback;
    HeroAnimator::Knockback(destination, std::move(done));
}

void FighterAnimator::Teleport(glm::vec3 destination, Callback done) {
    StopWay();
    CurrentState = AnimationState::Knockback;
    if (IsOff()) {
        Unit().Transform().SetPosition(destination);
        return Call(done);
    }
    if (EffectConfig::Instance) ShowEffect(EffectConfig::Instance->TeleportEffect, destination);
    // Kept so that OnDisabled knows where to put the fighter if he is hidden before he appears.
    _appearsAt = destination;
    // If StopWay stops the routine, done is dropped without a call, and Surely still has it
    // answered.
    _appearing = StartRoutine(Appear(destination, engine::Surely(*this, std::move(done))));
}

engine::Routine FighterAnimator::Appear(glm::vec3 destination, Callback done) {
    co_await engine::Seconds(VanishedSeconds);
    _appearsAt.reset();
    Unit().Transform().SetPosition(destination);
    done();
}

void FighterAnimator::StopWay() {
    engine::Tweens::Stop(Unit(), "position");
    _appearsAt.reset();
    _appearing.Stop();
    _destinationIndex = -1;
    // The wrapped callback is dropped at once, and that is what makes Surely call it.
    engine::Surely(*this, std::exchange(_moveCallback, nullptr));
}

void FighterAnimator::FinishWay() {
    // Visits the remaining points in turn instead of jumping to the last, so the fighter ends up
    // facing along the last stretch.
    for (; _destinationIndex >= 0 && _destinationIndex < static_cast<int>(_destinations.size());
         ++_destinationIndex) {
        const glm::vec3 point = _destinations[static_cast<size_t>(_destinationIndex)];
        TurnTo(point);
        Unit().Transform().SetPosition(point);
    }
    _destinationIndex = -1;
    CurrentState = AnimationState::None;
}

void FighterAnimator::OnDisabled() {
    HeroAnimator::OnDisabled();
    // Must come before StopWay, which clears _appearsAt.
    if (_appearsAt) Unit().Transform().SetPosition(*_appearsAt);
    if (_destinationIndex >= 0) {
        FinishWay();
        ShowStand();
    }
    // FinishWay leaves the walk's callback unanswered; StopWay sees to it, and to a teleport's.
    if (_appearsAt || _moveCallback) StopWay();
}

// ---- swings -----------------------------------------------------------------------------------------------

void FighterAnimator::MeleeAttack(glm::vec3 target, bool playSound, Callback onHit, Callback done,
                                  std::function<bool()> confirmed) {
    // Runs on if the fighter is hidden in the middle of a swing: he still hits, once the server has confirmed
    // it.
    _swing = engine::StartRoutineFor(
        *this, Swing(target, playSound, std::move(onHit), std::move(done), std::move(confirmed)));
}

engine::Routine FighterAnimator::Swing(glm::vec3 target, bool playSound, Callback onHit, Callback done,
                                       std::function<bool()> confirmed) {
    TurnTo(target);
    ShowSwing();
    const bool soundsLate = AttackSoundTime > 0;
    if (playSound && !soundsLate) PlayAttackSound(SwingSoundDelay());
    // AttackHitTime is split around the server check: at 0.8, the check and a late sound come at
    // 0.4 seconds and the hit at 0.8. When the fighter is off both waits fall away, but the check
    // remains.
    const float half = IsOff() ? 0 : AttackHitTime / 2;
    if (half > 0) co_await engine::Seconds(half);
    if (confirmed && !confirmed()) {
        FreezeSwing(true);
        bool told = false;
        // Counts real time, so the wait for the loading sign does not depend on game speed. The
        // exchange is reached only after PatientSeconds and lets ShowLoading run once.
        for (float waited = 0; !confirmed(); waited += engine::Clock::UnscaledDelta()) {
            if (waited >= PatientSeconds && !std::exchange(told, true)) BattleBoard::Instance().ShowLoading();
            co_await engine::NextFrame();
        }
        FreezeSwing(false);
    }
    if (playSound && soundsLate) PlayAttackSound(SwingSoundDelay());
    if (half > 0) co_await engine::Seconds(half);
    // The hit is reported before the end, so whatever done sets off finds the hit already dealt
    // with.
    Call(onHit);
    Call(done);
}
