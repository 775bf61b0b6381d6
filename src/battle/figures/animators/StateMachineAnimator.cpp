#include "battle/figures/animators/StateMachineAnimator.h"

#include "engine/animation/Animator.h"
#include "engine/authored/Registry.h"

AUTHORED(StateMachineAnimator, HeroAnimator, Animator, AttackSoundTime, AttackHitTime, AttackEndTime,
         AnimationSpeedRun, AnimationSpeedIdle, AnimationCompleteCallback);

void StateMachineAnimator::AnimationCompleteCallback() {}
