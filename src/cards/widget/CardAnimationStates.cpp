// What cards and flares do when their animators enter or leave a state.
#include "cards/widget/CardExtraEffect.h"
#include "cards/widget/GUICardAnimator.h"
#include "engine/animation/Animator.h"
#include "engine/core/Object.h"

namespace {

void TellEnd(const engine::Animator& animator) {
    if (auto* card = animator.Host().Get<GUICardAnimator>()) card->AnimationDoneByState();
}

// Only for states that nothing interrupts, since an interrupted movement leaves its state, too.
struct CardAnimationDone : engine::StateNotice {
    void OnExit(engine::Animator& animator) override { TellEnd(animator); }
};
struct CardAnimationDoneOnEnter : engine::StateNotice {
    void OnEnter(engine::Animator& animator) override { TellEnd(animator); }
};
struct CardGlowDone : engine::StateNotice {
    void OnEnter(engine::Animator& animator) override {
        if (auto* flare = animator.Host().Get<CardExtraEffect>()) flare->AnimationDone();
    }
};
STATE_NOTICE(CardAnimationDone);
STATE_NOTICE(CardAnimationDoneOnEnter);
STATE_NOTICE(CardGlowDone);

}  // namespace
