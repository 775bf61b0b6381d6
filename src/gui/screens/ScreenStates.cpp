// What screens and widgets do when their animators leave a state.
#include "engine/animation/Animator.h"
#include "engine/core/Object.h"
#include "gui/screens/GUIScreen.h"

namespace {

// Tells the screen on the animator's own object that its show animation is over, at the moment the
// state is left.
struct GUIScreenStateShow : engine::StateNotice {
    void OnExit(engine::Animator& animator) override {
        if (auto* screen = animator.Host().Get<GUIScreen>()) screen->OnAnimateShowDone();
    }
};

struct GUIScreenStateHide : engine::StateNotice {
    void OnExit(engine::Animator& animator) override {
        // A GUIScreen is a GUIElement too, so it has to be looked for first to get
        // HideAnimationDone.
        if (auto* screen = animator.Host().Get<GUIScreen>())
            screen->HideAnimationDone();
        else if (auto* element = animator.Host().Get<GUIElement>())
            element->OnAnimateHideDone();
    }
};

STATE_NOTICE(GUIScreenStateShow);
STATE_NOTICE(GUIScreenStateHide);

}  // namespace
