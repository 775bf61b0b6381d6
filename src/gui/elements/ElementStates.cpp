// Notices for the states of a widget's animator: each acts on the animator's object when its state begins.
#include "engine/animation/Animator.h"
#include "engine/core/Object.h"
#include "gui/boxes/PopupAnimText.h"

namespace {

struct DestroyElement : engine::StateNotice {
    void OnEnter(engine::Animator& animator) override { engine::Destroy(animator.Host()); }
};
struct DisableElement : engine::StateNotice {
    void OnEnter(engine::Animator& animator) override { animator.Host().SetActive(false); }
};
struct PopUpTextDone : engine::StateNotice {
    void OnEnter(engine::Animator& animator) override {
        if (auto* text = animator.Host().Get<PopupAnimText>()) text->AnimationDone();
    }
};
STATE_NOTICE(DestroyElement);
STATE_NOTICE(DisableElement);
STATE_NOTICE(PopUpTextDone);

}  // namespace
