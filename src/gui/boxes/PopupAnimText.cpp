/*
 * Fills a text, plays its animation by a trigger and then returns it to the pool or switches it
 * off. The end is reported by a notice from the animator's last state, or forced when the object
 * is disabled early.
 */
#include "gui/boxes/PopupAnimText.h"

#include "engine/animation/Animator.h"
#include "engine/authored/Registry.h"
#include "engine/core/Pool.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

AUTHORED(PopupAnimText, Component, Animator, TextGUI, TextGUI2, SubTextGUI, BackgroundImages,
         AnimationTrigger, AnimationDelay, DestroyWhenDone, DisableWhenDone, StartAnimation);

namespace {

struct PopUpTextDone : engine::StateNotice {
    void OnEnter(engine::Animator& animator) override {
        if (auto* text = animator.Host().Get<PopupAnimText>()) text->AnimationDone();
    }
};
STATE_NOTICE(PopUpTextDone);

}  // namespace

void PopupAnimText::Init(const std::string& text, const std::string& subText) {
    IsPlaying = true;
    Host().SetActive(true);
    if (TextGUI) TextGUI->SetText(text);
    if (TextGUI2) TextGUI2->SetText(text);
    if (SubTextGUI) SubTextGUI->SetText(subText);
    if (AnimationTrigger.empty()) return;
    // A delay of 0.5 starts after half a second and 0 at once; with -1 neither branch runs.
    if (AnimationDelay > 0)
        CallLater(AnimationDelay, &PopupAnimText::StartAnimation);
    else if (AnimationDelay == 0)
        StartAnimation();
}

void PopupAnimText::StartAnimation() {
    if (Animator) Animator->SetTrigger(AnimationTrigger);
}

void PopupAnimText::SetColor(const engine::Color& color) {
    for (const engine::Ref<engine::Image>& image : BackgroundImages)
        if (image) image->SetColor(color);
}

void PopupAnimText::AnimationDone() {
    // Copied first, because End may clear the member and return this text to the pool.
    const auto done = DoneCallback;
    End();
    if (done) done();
}

void PopupAnimText::OnDisabled() {
    if (IsPlaying) End();
}

void PopupAnimText::End() {
    IsPlaying = false;  // set first, since OnDisabled calls End again while this is true
    // A delayed start that is still pending must not fire after the text has ended, when the pool
    // may have reused it.
    CancelCalls();
    if (DestroyWhenDone) {
        DoneCallback = {};  // the pool may use this text again
        engine::Pool::Return(Host());
    } else if (DisableWhenDone) {
        Host().SetActive(false);
    }
}
