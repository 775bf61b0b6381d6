/*
 * Overwrites the names of the bearer's basic animations with those authored here. It needs a hero
 * above whose animator plays clips; for others it does nothing, and the hash is not used.
 */
#include "battle/figures/looks/SimpleAnimatorVariance.h"

#include "battle/figures/animators/SimpleAnimator.h"
#include "battle/figures/units/GameHero.h"
#include "engine/authored/Registry.h"

AUTHORED(SimpleAnimatorVariance, Variance, IdleAnimation, MoveAnimation, HitAnimation, DeathAnimation);

void SimpleAnimatorVariance::Select(const XXHash&) {
    const auto* hero = Host().GetAbove<GameHero>();
    // The cast also gives null for a hero with another kind of animator.
    auto* clips = hero ? dynamic_cast<SimpleAnimator*>(hero->Animator()) : nullptr;
    if (!clips) return;
    const auto replace = [](std::string& clip, const std::string& by) {
        if (!by.empty()) clip = by;
    };
    replace(clips->IdleAnimation, IdleAnimation);
    replace(clips->MoveAnimation, MoveAnimation);
    replace(clips->HitAnimation, HitAnimation);
    replace(clips->DeathAnimation, DeathAnimation);
}
