/*
 * Lets several arms take part in hits and idling, and replaces the death clip by a sequence of
 * timed stages. Die holds the unit's queue on the board and starts Burst, which quickens the arms,
 * sets off the explosion, puts out the gate, shrinks the parts, and then releases the queue and
 * calls back. An instant death skips the stages and hides the parts.
 */
#include "battle/figures/animators/TentacleAnimator.h"

#include "battle/board/BattleBoard.h"
#include "battle/figures/units/GameUnit.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/authored/Registry.h"
#include "engine/core/Tween.h"
#include "engine/data/Random.h"
#include "engine/scene/ParticlePlayer.h"
#include "foundation/sound/AudioUtil.h"
#include "foundation/text/Util.h"

AUTHORED(TentacleAnimator, SimpleAnimator, AnimationsExtra, Explosion, Gate, ShrinkTransforms, SoundCharge,
         SoundExplosion, DeathSpeed);

void TentacleAnimator::TakeHit() {
    SimpleAnimator::TakeHit();
    for (const auto& arm : Util::GetRandomItems(AnimationsExtra, engine::Random::Int(1, 3))) {
        if (!arm) continue;
        arm->SetSpeed(HitAnimation, engine::Random::Float(0.2F, 1.3F));
        arm->CrossFade(HitAnimation, 0.1F);
        arm->Queue(IdleAnimation, IdleFade);
    }
}

void TentacleAnimator::Die(Callback done, bool instant) {
    if (instant || (IsOff() && !_dead)) {
        LieDead();
        for (const auto& part : ShrinkTransforms)
            if (part) part->SetActive(false);
        for (const auto& fire : Gate)
            if (fire) fire->Host().SetActive(false);
    } else if (!_dead) {
        // Set before the routine starts, so a second order to die only calls back.
        _dead = true;
        PlayAtCamera(SoundDie);
        BattleBoard& board = BattleBoard::Instance();
        // Burst must release this hold at its end.
        if (GameUnit) board.HoldQueue(*GameUnit, true);
        if (Explosion) board.MakeVisible(Explosion->Transform().Position(), {});
        engine::StartRoutineFor(*this, Burst(std::move(done)));
        return;
    }
    if (done) done();
}

void TentacleAnimator::Shrink(float value) {
    for (const auto& part : ShrinkTransforms)
        if (part) part->Transform().SetLocalScale(value);
}

void TentacleAnimator::Writhe(float speed, float extraFrom, float extraTo) {
    if (Player) Player->SetSpeed(IdleAnimation, speed);
    for (const auto& arm : AnimationsExtra)
        if (arm) arm->SetSpeed(IdleAnimation, engine::Random::Float(extraFrom, extraTo));
}

engine::Routine TentacleAnimator::Burst(Callback done) {
    // Scales the waits and the sound delays: the stages take 1.5 + 1 + 3 + 2 = 7.5 seconds at
    // DeathSpeed 1 and 3.75 at 2. DeathSpeed must not be 0.
    const float pace = 1 / DeathSpeed;
    Writhe(3, 2, 4);
    if (Player) Player->CrossFade(IdleAnimation, IdleFade);
    for (const auto& arm : AnimationsExtra)
        if (arm) arm->CrossFade(IdleAnimation, IdleFade);
    if (SoundCharge) AudioUtil::PlayClip2D(SoundCharge, 1, 1.5F * pace);
    co_await engine::Seconds(1.5 * pace);

    if (Explosion) Explosion->SetActive(true);
    // The last argument is a delay: at pace 1 this sounds at 1.5 + 3.6 = 5.1 seconds, shortly
    // before the shrinking begins at 5.5.
    if (SoundExplosion) AudioUtil::PlayClip2D(SoundExplosion, 1, 3.6F * pace);
    Writhe(6, 5, 7);
    co_await engine::Seconds(pace);

    Writhe(12, 10, 14);
    for (const auto& fire : Gate)
        if (fire) fire->StopEmitting();
    co_await engine::Seconds(3 * pace);

    engine::Tweens::Value(*this, "shrink", 1, 0, pace, [this](float value) { Shrink(value); },
                          {.Curve = engine::Ease::ExpoInOut});
    // The shrinking takes one pace, so the second half of this wait is a rest.
    co_await engine::Seconds(2 * pace);

    if (GameUnit) BattleBoard::Instance().HoldQueue(*GameUnit, false);
    co_await engine::NextFrame();
    if (done) done();
}
