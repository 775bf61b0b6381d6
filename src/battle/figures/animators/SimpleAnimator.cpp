#include "battle/figures/animators/SimpleAnimator.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/authored/Registry.h"

AUTHORED(SimpleAnimator, HeroAnimator, Player, IdleAnimation, MoveAnimation, HitAnimation, DeathAnimation,
         IdleNonCombatAnimation, WinAnimation, LoseAnimation, StandUpAnimation, AttackAnimations, IdleSpeed,
         IdleFade, RunFade, AttackFade, AttackSoundTime, AttackSoundDelay, AttackHitTime, AttackEndTime);

const std::string& SimpleAnimator::CurrentIdleAnimation() const {
    return _idleCasual && !IdleNonCombatAnimation.empty() ? IdleNonCombatAnimation : IdleAnimation;
}

void SimpleAnimator::ChangeIdleAnimation(const std::string& clip) { IdleAnimation = clip; }
