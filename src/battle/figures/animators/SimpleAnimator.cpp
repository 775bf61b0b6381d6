/*
 * Carries out orders by cross-fading to named clips of one player or by queueing them behind the
 * clip that plays. Callbacks wait for the length of the clip through CallAfter, since nothing here
 * reports its end. `_dead` keeps ShowStand and UpdateIdleMode from raising a fallen figure,
 * `_combat` remembers which idle follows a hit, and `_initialized` tells whether OnStarted has
 * run, before which some fades are skipped. OnCreated must find the player before OnStarted sets
 * speeds and random starting points.
 */
#include "battle/figures/animators/SimpleAnimator.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/authored/Registry.h"
#include "engine/data/Random.h"
#include "engine/sound/AudioSource.h"
#include "foundation/sound/AudioUtil.h"
#include "foundation/text/Util.h"
#include "state/player/GameOptions.h"

#include <utility>

AUTHORED(SimpleAnimator, FighterAnimator, Player, IdleAnimation, MoveAnimation, HitAnimation, DeathAnimation,
         IdleNonCombatAnimation, WinAnimation, LoseAnimation, StandUpAnimation, AttackAnimations, IdleSpeed,
         IdleFade, RunFade, AttackFade, AttackSoundDelay);

using engine::ClipPlayer;

void SimpleAnimator::OnCreated() {
    if (!Player) Player = Host().GetBelow<ClipPlayer>(engine::Parts::All);
}

void SimpleAnimator::OnStarted() {
    if (Player) Player->SetSpeed(DeathAnimation, 1.3F);
    for (ClipPlayer* player : IdlePlayers()) {
        player->SetSpeed(IdleAnimation, AnyIdleSpeed());
        // An order may have begun a clip before this runs, and that clip goes on.
        if (player->Current().empty()) player->Play(IdleAnimation);
        player->SetNormalisedTime(IdleAnimation, engine::Random::Float(0, 1));
    }
    if (Player && Player->Has(IdleNonCombatAnimation))
        Player->SetSpeed(IdleNonCombatAnimation, engine::Random::Float(0.8F, 0.9F) * IdleSpeed);
    _audio = AudioUtil::MakeAudioSource(Host(), "Walk");
    _initialized = true;
}

void SimpleAnimator::Fade(const std::string& clip, float seconds) {
    if (Player) Player->CrossFade(clip, seconds);
}

// ---- walks and swings -------------------------------------------------------------------------------------

void SimpleAnimator::ShowWalk() {
    if (Player) Player->SetSpeed(MoveAnimation, GameOptions::GetAnimationSpeed(1.2F, 1.4F));
    Fade(MoveAnimation, RunFade);
    if (!SoundWalk || !_audio) return;
    _audio->Clip = SoundWalk;
    _audio->Loop = !SoundWalkOnce;
    _audio->Play();
}

void SimpleAnimator::ShowStand() {
    if (!_dead) AnimIdle(true);
    if (_audio && !SoundWalkOnce) _audio->Stop();
}

void SimpleAnimator::ShowSwing() {
    // The name is kept so that FreezeSwing stops the same clip that was drawn here.
    _swingClip = AttackAnimations.empty() ? "attack_03" : Util::GetRandomItem(AttackAnimations);
    Fade(_swingClip, AttackFade);
    // Queued, so the idle clip follows the swing instead of cutting it off.
    AnimIdle(false);
}

void SimpleAnimator::FreezeSwing(bool freeze) {
    // Does nothing if the swing is already as wanted. With a speed of 1.2, freezing stores 1.2 and
    // sets 0; a second freeze would store 0 and lose the usual speed. Letting go sets 1.2 again
    // and stores 0.
    if (!Player || freeze == (_attackAnimSpeed > 0)) return;
    const float speed = Player->Speed(_swingClip);
    Player->SetSpeed(_swingClip, freeze ? 0 : _attackAnimSpeed);
    _attackAnimSpeed = freeze ? speed : 0;
}

// ---- blows, death and rising ------------------------------------------------------------------------------

void SimpleAnimator::TakeHit() {
    PlayAtCamera(SoundTakeHit);
    Fade(HitAnimation, 0.1F);
    if (_combat)
        AnimIdle(false);
    else
        AnimIdleNonCombat(false);
}

void SimpleAnimator::LieDead() {
    _dead = true;
    if (Player && Player->Play(DeathAnimation)) Player->SetNormalisedTime(DeathAnimation, 1);
}

void SimpleAnimator::Die(Callback done, bool instant) {
    // LieDead sets `_dead`, so a first death on an object that is off skips the next branch and
    // calls back at once. A first death that can be seen passes by here, and the exchange below
    // marks it; a repeated order only calls back.
    if (instant || (IsOff() && !_dead)) LieDead();
    if (!instant && !std::exchange(_dead, true)) {
        PlayAtCamera(SoundDie);
        Fade(DeathAnimation, IdleFade);
        return CallAfter(Player ? Player->Length(DeathAnimation) : 0, std::move(done));
    }
    if (done) done();
}

bool SimpleAnimator::IsDiePlaying() const { return Player && Player->IsPlaying(DeathAnimation); }

void SimpleAnimator::Rise(Callback done, bool instant) {
    // The exchange stands first so that an instant rise clears `_dead` too. A figure that is not
    // dead only calls back, unless the rise is instant.
    if (std::exchange(_dead, false) || instant) {
        if (Player && !StandUpAnimation.empty() && !instant && !IsOff()) {
            Fade(StandUpAnimation, IdleFade);
            Player->Queue(CurrentIdleAnimation(), IdleFade);
            return CallAfter(Player->Length(StandUpAnimation), std::move(done));
        }
        Fade(CurrentIdleAnimation(), 0);
    }
    if (done) done();
}

void SimpleAnimator::PlayThenRest(const std::string& clip, float fade, Callback done) {
    Fade(clip, fade);
    if (Player) Player->Queue(CasualIdle(), 0.2F);
    CallAfter(Player ? Player->Length(clip) : 0, std::move(done));
}

void SimpleAnimator::AnimWin(Callback done) { PlayThenRest(WinAnimation, IdleFade, std::move(done)); }

void SimpleAnimator::AnimLose(Callback done) {
    PlayThenRest(LoseAnimation, _initialized ? IdleFade : 0, std::move(done));
}

// ---- standing ---------------------------------------------------------------------------------------------

const std::string& SimpleAnimator::CurrentIdleAnimation() const {
    // Depends on `_idleCasual`, while CasualIdle asks for the casual clip regardless. Both fall
    // back to IdleAnimation if the model names no casual one.
    return _idleCasual && !IdleNonCombatAnimation.empty() ? IdleNonCombatAnimation : IdleAnimation;
}

const std::string& SimpleAnimator::CasualIdle() const {
    return IdleNonCombatAnimation.empty() ? IdleAnimation : IdleNonCombatAnimation;
}

float SimpleAnimator::AnyIdleSpeed() const { return engine::Random::Float(0.97F, 1.1F) * IdleSpeed; }

std::vector<ClipPlayer*> SimpleAnimator::IdlePlayers() const {
    auto players = Host().GetAllBelow<ClipPlayer>(engine::Parts::All);
    std::erase_if(players, [this](const ClipPlayer* player) { return !player->Has(IdleAnimation); });
    return players;
}

void SimpleAnimator::AnimIdle(bool forceNow) {
    _combat = true;
    if (!Player) return;
    const std::string& idle = CurrentIdleAnimation();
    Player->SetSpeed(idle, AnyIdleSpeed());
    if (forceNow)
        Player->CrossFade(idle, IdleFade);
    else
        Player->Queue(idle, IdleFade);
}

void SimpleAnimator::AnimIdleNonCombat(bool forceNow) {
    _combat = false;
    if (!Player) return;
    if (!forceNow) {
        Player->Queue(CasualIdle(), IdleFade);
        return;
    }
    Player->CrossFade(CasualIdle(), _initialized ? IdleFade : 0);
    Player->SetNormalisedTime(CasualIdle(), engine::Random::Float(0, 1));
}

void SimpleAnimator::UpdateIdleMode() {
    if (!_dead) Fade(CurrentIdleAnimation(), IdleFade);
}

void SimpleAnimator::ModifySpeed_Idle(float factor) {
    // Works from the present speed: with IdleSpeed 1, a factor of 0.5 turns 1.0 into 0.5, and the
    // same factor again gives 0.25.
    for (ClipPlayer* player : IdlePlayers())
        player->SetSpeed(IdleAnimation,
                         factor <= 0 ? AnyIdleSpeed() : player->Speed(IdleAnimation) * factor * IdleSpeed);
}

void SimpleAnimator::ChangeIdleAnimation(const std::string& clip) {
    // The old name is needed to see whether the old idle clip is playing. During a walk or a swing
    // nothing fades here, and the new name counts from the next order to idle.
    const std::string old = std::exchange(IdleAnimation, clip);
    if (!Player || _dead) return;
    if (Player->IsPlaying(HitAnimation))
        engine::StartRoutineFor(*this, FadeToIdleAfter(Player->Length(HitAnimation)));
    else if (Player->IsPlaying(old))
        Fade(CurrentIdleAnimation(), IdleFade);
}

engine::Routine SimpleAnimator::FadeToIdleAfter(float seconds) {
    co_await engine::Seconds(seconds);
    // Checks `_dead` again, as the figure may have died during the wait.
    UpdateIdleMode();
}

// ---- pause ------------------------------------------------------------------------------------------------

void SimpleAnimator::SetEnabled(bool enabled) {
    // Kept for SwitchOffAfterFrame, which reads it later: off and on again within one frame must
    // leave the player on.
    _plays = enabled;
    if (!Player) return;
    if (enabled || IsOff())
        Player->SetOn(enabled);
    else
        engine::StartRoutineFor(*this, SwitchOffAfterFrame());
}

// Waits until the frame is drawn: clips that began in it still pose the figure.
engine::Routine SimpleAnimator::SwitchOffAfterFrame() {
    co_await engine::FrameDrawn();
    if (Player) Player->SetOn(_plays);
}
