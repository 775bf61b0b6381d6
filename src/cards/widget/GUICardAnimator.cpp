#include "cards/widget/GUICardAnimator.h"

#include "cards/widget/GUICard.h"
#include "engine/animation/Animator.h"
#include "engine/authored/Registry.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"

#include <utility>

AUTHORED(GUICardAnimator, Component, ParentTransform, PlayCardSound, CastCardSound, CastCardShortSound,
         RevealCardSound, CardToHandSound, CardShatterSound, CardShatter2Sound, CardPlaceSound,
         CardShatterEndEffect, CardShatterBlueEndEffect, CardPlaceEndEffect, CastGlow, CastGlowBaseGlow,
         FrontSide, ResetTransforms, ResetCanvasGroups, AnimationDone, RevealDone, TriggerShatterSound,
         TriggerShatterSound2, MakeCardShatterEndEffect, MakeCardShatterBlueEndEffect,
         MakeCardPlaceEndEffect);

void GUICardAnimator::Play(std::string_view trigger, Callback done) {
    _callback = std::move(done);
    if (_animator) _animator->SetTrigger(trigger);
    CallLater(0, &GUICardAnimator::AnimationDoneByState);
}
void GUICardAnimator::PlayPlayCard(Callback done) { Play("Play", std::move(done)); }
void GUICardAnimator::PlayCastCard(Callback done) { Play("Cast", std::move(done)); }
void GUICardAnimator::PlayCastCardShort(bool, Callback done) { Play("CastShort", std::move(done)); }
void GUICardAnimator::PlayPopIn(Callback done) { Play("PopIn", std::move(done)); }
void GUICardAnimator::PlayPopOut(Callback done) { Play("PopOut", std::move(done)); }
void GUICardAnimator::PlayFadeOut() {}
void GUICardAnimator::PlaySlideFromRight(Callback done) { Play("SlideFromRight", std::move(done)); }
void GUICardAnimator::PlayPlace(float effectScale, Callback done) {
    _effectScale = effectScale;
    Play("Place", std::move(done));
}
void GUICardAnimator::PlayShatter(Callback done, bool blue) {
    Play(blue ? "ShatterBlue" : "Shatter", std::move(done));
}
void GUICardAnimator::PlayShatter2(Callback done) { Play("Shatter2", std::move(done)); }
void GUICardAnimator::PlayToHand(Callback done) { Play("ToHand", std::move(done)); }

void GUICardAnimator::AnimationDoneByState() {
    if (const auto done = std::exchange(_callback, nullptr)) done(*this);
}

void GUICardAnimator::ShowFaceUp(bool faceUp) { IsFaceUp = faceUp; }
void GUICardAnimator::FlipCard() { ShowFaceUp(!IsFaceUp); }
void GUICardAnimator::Enlarge(bool) {}
void GUICardAnimator::ToggleEnlarge() {}
void GUICardAnimator::MoveCardBy(glm::vec2, float) {}
void GUICardAnimator::AnimateRemoval() {
    if (ParentTransform) engine::Pool::Return(*ParentTransform);
}
void GUICardAnimator::Reset() {}
void GUICardAnimator::SetSpeed(float) {}
void GUICardAnimator::SetAnimParamFloat(std::string_view, float) {}
void GUICardAnimator::Init() { _initialized = true; }
void GUICardAnimator::Init(std::shared_ptr<engine::Controller>) {}
void GUICardAnimator::FloatEnable(bool enable) { _floatEnabled = enable; }
void GUICardAnimator::AdjustFloatSpeed(float) {}
void GUICardAnimator::SetAnimateLevel(AnimateLevel) {}
void GUICardAnimator::Enable(bool) {}
void GUICardAnimator::Remove() {}
GUICard* GUICardAnimator::ParentGUICard() {
    if (!_parentGUICard) _parentGUICard = Host().GetAbove<GUICard>();
    return _parentGUICard.Get();
}
void GUICardAnimator::TriggerShatterSound() {}
void GUICardAnimator::TriggerShatterSound2() {}
void GUICardAnimator::MakeCardShatterEndEffect() {}
void GUICardAnimator::MakeCardShatterBlueEndEffect() {}
void GUICardAnimator::MakeCardPlaceEndEffect() {}
void GUICardAnimator::OnCreated() { _animator = Host().Get<engine::Animator>(); }
void GUICardAnimator::OnEnabled() {}
void GUICardAnimator::OnDisabled() { _initialized = false; }
void GUICardAnimator::OnTakenBack() {}
