/*
 * Passes hits and the banner's fall to its animator as a trigger and a state, with sounds and an
 * effect beside them.
 */
#include "battle/figures/animators/BannerAnimator.h"

#include "engine/animation/Animator.h"
#include "engine/authored/Registry.h"

#include <utility>

AUTHORED(BannerAnimator, HeroAnimator, Animator, DieEffect);

void BannerAnimator::OnCreated() {
    if (!Animator) Animator = Host().GetBelow<engine::Animator>(engine::Parts::All);
    if (Animator) Animator->KeepState = true;
    if (DieEffect) DieEffect->SetActive(false);
}

void BannerAnimator::TakeHit() {
    PlayAtCamera(SoundTakeHit);
    if (Animator) Animator->SetTrigger("TakeHit");
}

void BannerAnimator::Die(Callback done, bool instant) {
    constexpr int dead = 2;
    const bool wasDead = std::exchange(_dead, true);
    // A second ordinary death only answers its callback. An instant one goes on even if the banner
    // was dead, and enters the state again.
    if (!instant && wasDead) {
        if (done) done();
        return;
    }
    if (!instant && !IsOff()) {
        if (DieEffect) DieEffect->SetActive(true);
        PlayAtCamera(SoundDie);
    }
    EnterState(Animator.Get(), dead, instant, std::move(done));
}
