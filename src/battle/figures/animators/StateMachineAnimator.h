#pragma once
#include "battle/figures/animators/HeroAnimator.h"

namespace engine {
class Animator;
}

// Drives a model whose animations are the states of a controller, by the parameters that each such controller
// has.
class StateMachineAnimator : public HeroAnimator {
  public:
    // ---- set on each model ----
    engine::Ref<engine::Animator> Animator{};    // none: the first below
    float AttackSoundTime = 0;                   // above 0: the sound comes in the middle of the swing
    float AttackHitTime = 0, AttackEndTime = 0;  // from the start of the swing
    float AnimationSpeedRun = 1, AnimationSpeedIdle = 1;

    void AnimationCompleteCallback();  // a clip tells that death or rising is over
};
