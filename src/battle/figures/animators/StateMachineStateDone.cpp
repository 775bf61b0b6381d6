#include "battle/figures/animators/HeroAnimator.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Controller.h"
#include "engine/core/Log.h"

namespace {

// Set on the states of death and rising: tells the animator that they are over.
struct StateMachineStateDone : engine::StateNotice {
    void OnExit(engine::Animator& animator) override {
        engine::LogInfo("ANIM DONE");
        if (auto* unit = animator.Host().GetAbove<HeroAnimator>()) unit->AnimationCompleteCallback();
    }
};
STATE_NOTICE(StateMachineStateDone);

}  // namespace
