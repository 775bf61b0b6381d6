#include "cards/widget/CardExtraEffect.h"

#include "cards/widget/GUICard.h"
#include "engine/animation/Animator.h"
#include "engine/authored/Registry.h"

#include <utility>

AUTHORED(CardExtraEffect, Component, Animator, FlareUpAudio, FlareUpMinorAudio, FlareUpAudioDelay,
         FlareUpMinorAudioDelay, GlowCircle, GlowTextBox, AnimationMiddle, AnimationDone);

CardExtraEffect* CardExtraEffect::AddToCard(const engine::Object& source, GUICard& card) {
    if (auto* flare = card.GetHookIn<CardExtraEffect>()) return flare;
    return engine::Copy(source, card.PanelHookIn.Get()).Get<CardExtraEffect>();
}

void CardExtraEffect::PlayFlareUp(Callback middle, Callback complete) {
    _middleCallback = std::move(middle);
    _completeCallback = std::move(complete);
    CallLater(0, &CardExtraEffect::AnimationDone);
}
void CardExtraEffect::PlayFlareUp(float delay) {
    CallLater(delay, [this] { PlayFlareUp(); });
}
void CardExtraEffect::PlayFlareUpMinor(Callback middle, Callback complete) {
    PlayFlareUp(std::move(middle), std::move(complete));
}
void CardExtraEffect::PlayGoldFlare(Callback middle, Callback complete) {
    PlayFlareUp(std::move(middle), std::move(complete));
}
void CardExtraEffect::PlayMist() {}

void CardExtraEffect::AnimationMiddle() {
    if (const auto done = std::exchange(_middleCallback, nullptr)) done();
}
void CardExtraEffect::AnimationDone() {
    AnimationMiddle();
    if (const auto done = std::exchange(_completeCallback, nullptr)) done();
    engine::Destroy(Host());
}
void CardExtraEffect::OnDisabled() {}
