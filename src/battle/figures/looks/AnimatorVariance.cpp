/*
 * Hands the attack settings of a chosen weapon to the hero above it. The origin and effect of
 * ranged attacks go to the hero himself, the timings and animations to his animator, in the form
 * that its kind takes. The hash is not used: the result follows from the authored values alone.
 */
#include "battle/figures/looks/AnimatorVariance.h"

#include "battle/figures/animators/SimpleAnimator.h"
#include "battle/figures/animators/StateMachineAnimator.h"
#include "battle/figures/units/GameHero.h"
#include "engine/animation/Animator.h"
#include "engine/authored/Registry.h"

AUTHORED(AnimatorVariance, Variance, AttackAnimations, AnimatorController, RangeOrigin, RangeAttackEffect,
         AttackHitTime, AttackEndTime);

void AnimatorVariance::Select(const XXHash&) {
    auto* hero = Host().GetAbove<GameHero>();
    if (!hero) return;
    if (RangeOrigin) hero->RangeOrigin = RangeOrigin;
    if (RangeAttackEffect) hero->RangeAttackEffect = RangeAttackEffect;
    if (auto* states = dynamic_cast<StateMachineAnimator*>(hero->Animator())) {
        auto* animator = states->Animator ? states->Animator.Get()
                                          : states->Host().GetBelow<engine::Animator>(engine::Parts::All);
        // Without a controller of its own the weapon leaves the bearer's in place. The two times
        // below have no such test and are copied even when they are 0.
        if (AnimatorController && animator) animator->SetController(AnimatorController);
        states->AttackHitTime = AttackHitTime;
        states->AttackEndTime = AttackEndTime;
    }
    if (auto* clips = dynamic_cast<SimpleAnimator*>(hero->Animator())) {
        clips->AttackHitTime = AttackHitTime;
        clips->AttackEndTime = AttackEndTime;
        if (!AttackAnimations.empty()) clips->AttackAnimations = AttackAnimations;
    }
}
