/*
 * Turns orders into parameters of a controller, which then chooses the animations itself. Walking,
 * standing and death share the number State, while swings and blows are triggers. Die and Rise
 * leave their callbacks to EnterState, which waits for the controller's report or its timer.
 * Freezing a swing and switching the figure off both act on one speed, which UpdateSpeed works out
 * from two flags.
 */
#include "battle/figures/animators/StateMachineAnimator.h"

#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/data/Random.h"
#include "foundation/sound/AudioSourceZQ.h"
#include "foundation/sound/AudioUtil.h"

#include <utility>

AUTHORED(StateMachineAnimator, FighterAnimator, Animator, AnimationSpeedRun, AnimationSpeedIdle);

namespace {

enum State { Idle, Walking, Dead };  // the values of the controllers' parameter "State"

}  // namespace

void StateMachineAnimator::OnCreated() {
    if (!Animator) Animator = Host().GetBelow<engine::Animator>(engine::Parts::All);
    if (Animator) Animator->KeepState = true;  // otherwise a dead unit would stand when it is shown again
}

void StateMachineAnimator::OnStarted() {
    _audio = AudioUtil::MakeAudioSourceZQ(Host(), "Walk");
    if (!Animator) return;
    Animator->SetFloat("IdleOffset", engine::Random::Float(0, 1));
    Animator->SetFloat("IdleSpeed", engine::Random::Float(0.97F, 1.1F) * AnimationSpeedIdle);
}

// ---- walks and swings -------------------------------------------------------------------------------------

void StateMachineAnimator::ShowWalk() {
    if (Animator) {
        // The parameter grows with the speed of travel: RunSpeed 4 and a factor of 1.5 give 6.
        Animator->SetFloat("RunSpeed", RunSpeed * AnimationSpeedRun);
        Animator->SetInt("State", Walking);
    }
    if (!SoundWalk || !_audio) return;
    _audio->Audio->Loop = !SoundWalkOnce;
    _audio->Play(SoundWalk, 1);
}

void StateMachineAnimator::ShowStand() {
    // A unit that died on its way must not be stood up when its walk ends.
    if (Animator) Animator->SetInt("State", _dead ? Dead : Idle);
    if (_audio && !SoundWalkOnce) _audio->FadeOut(0.5F);
}

void StateMachineAnimator::InterruptAndIdle() {
    FighterAnimator::InterruptAndIdle();
    if (Animator && !_dead) Animator->SetTrigger("Idle");
}

void StateMachineAnimator::ShowSwing() {
    if (Animator) Animator->SetTrigger("Attack");
}

void StateMachineAnimator::FreezeSwing(bool freeze) {
    _frozen = freeze;
    UpdateSpeed();
}

void StateMachineAnimator::SetEnabled(bool enabled) {
    _plays = enabled;
    UpdateSpeed();
}

void StateMachineAnimator::UpdateSpeed() {
    if (!Animator) return;
    // Either flag alone stops the figure: if a frozen swing is let go while the figure is switched
    // off, the speed stays 0 until SetEnabled(true).
    Animator->Speed = _plays && !_frozen ? 1 : 0;
    // A state may let the model play a clip of its own: the clip stops and goes on with the animator.
    if (auto* clips = Animator->Host().Get<engine::ClipPlayer>())
        clips->SetSpeed(clips->Current(), Animator->Speed);
}

// ---- blows, death and rising ------------------------------------------------------------------------------

void StateMachineAnimator::TakeHit() {
    PlayAtCamera(SoundTakeHit);
    if (Animator) Animator->SetTrigger("TakeHit");
}

void StateMachineAnimator::Die(Callback done, bool instant) {
    const bool wasDead = std::exchange(_dead, true);
    // An instant order is carried out even for a dead unit, whose dying may still be running.
    // Without `instant`, a second order only calls back.
    if (instant || !wasDead) {
        if (!instant && !IsOff()) PlayAtCamera(SoundDie);
        return EnterState(Animator.Get(), Dead, instant, std::move(done));
    }
    if (done) done();
}

void StateMachineAnimator::Rise(Callback done, bool instant) {
    engine::LogInfo("RISE");
    // An instant rise must clear `_dead` too, so the exchange stands before the test of `instant`.
    if (std::exchange(_dead, false) || instant) {
        if (instant) engine::LogInfo("RISE - instant");
        return EnterState(Animator.Get(), Idle, instant, std::move(done));
    }
    engine::LogInfo("RISE - skip");
    if (done) done();
}
