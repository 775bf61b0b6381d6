/*
 * Plays flares on a card and makes sure that their callbacks come once and in order. AddToCard
 * finds or copies the flare, and Play stores the callbacks and hands their end to _end, together
 * with the animator's trigger. AnimationMiddle and AnimationDone report progress from the clips.
 * The number in _plays tells a delayed or finishing step whether its play is still the current
 * one, and so whether the flare may be destroyed.
 */
#include "cards/widget/CardExtraEffect.h"

#include "cards/widget/GUICard.h"
#include "engine/animation/Animator.h"
#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "foundation/sound/AudioUtil.h"
#include "state/cards/ServerCard.h"

#include <utility>

AUTHORED(CardExtraEffect, Component, Animator, FlareUpAudio, FlareUpMinorAudio, FlareUpAudioDelay,
         FlareUpMinorAudioDelay, GlowCircle, GlowTextBox, AnimationMiddle, AnimationDone);

namespace {

constexpr double HiddenTime = 2;  // seconds after which a hidden flare is destroyed

}  // namespace

CardExtraEffect* CardExtraEffect::AddToCard(const engine::Object& source, GUICard& card) {
    engine::Check(card.PanelHookIn.Get(), "A card has no place for flares");
    // A card has one flare at most through this function: one that is still there is used again.
    auto* flare = card.PanelHookIn->GetBelow<CardExtraEffect>(engine::Parts::All);
    if (!flare) flare = engine::Copy(source, card.PanelHookIn.Get()).Get<CardExtraEffect>();
    engine::Check(flare, "There is no flare on " + source.Name());
    engine::RectTransform& place = *flare->Host().Rect();
    place.SetLocalScale(1);
    place.SetLocalAngles({0, 0, 0});
    place.SetOffsets({0, 0}, {0, 0});

    // Without a record both flags are false, and both glows are switched off.
    const bool equipment = card.Card && card.Card->IsEquipment();
    const bool ability = card.Card && (card.Card->Type == ServerCard::CardType::Ability ||
                                       card.Card->Type == ServerCard::CardType::AbilityUpgrade);
    if (flare->GlowCircle) flare->GlowCircle->SetActive(equipment);
    if (flare->GlowTextBox) flare->GlowTextBox->SetActive(equipment || ability);
    return flare;
}

// ---- callbacks ----

void CardExtraEffect::Callbacks::ComeMiddle() {
    // The callback is taken out before it runs, so a call from within it, or a later ComeAll,
    // can't run it twice.
    if (const auto middle = std::exchange(Middle, nullptr)) engine::Guard("the middle of a flare", middle);
}
void CardExtraEffect::Callbacks::ComeAll() {
    // If the clip never reported its middle, that callback is made up for here, before the end.
    ComeMiddle();
    if (const auto complete = std::exchange(Complete, nullptr)) engine::Guard("the end of a flare", complete);
}

// The copied pointer keeps the callbacks alive while one runs, even if it starts another play and
// thereby replaces _callbacks.
void CardExtraEffect::AnimationMiddle() { std::shared_ptr(_callbacks)->ComeMiddle(); }
void CardExtraEffect::AnimationDone() {
    // If this is play 3 and its callback starts play 4, the numbers differ and the flare stays.
    const int plays = _plays;
    _end.Come();
    if (plays == _plays) engine::Destroy(Host());  // not if the callback has played the flare again
}

// ---- movements ----

void CardExtraEffect::Play(std::string_view trigger, Callback middle, Callback complete) {
    ++_plays;
    _end.Come();     // calls back for the last play, which ends now
    _end.Release();  // and for a play that those callbacks have begun
    // Each play gets an object of its own, so a late end of an earlier play can't reach the new
    // callbacks.
    _callbacks = std::make_shared<Callbacks>(Callbacks{std::move(middle), std::move(complete)});
    // The function holds the callbacks and not the flare, so it doesn't need the flare to be
    // alive.
    _end.Begin(Animator.Get(), trigger, [callbacks = _callbacks] { callbacks->ComeAll(); });
}
void CardExtraEffect::PlayFlareUp(Callback middle, Callback complete) {
    Play("FlareUp", std::move(middle), std::move(complete));
    if (FlareUpAudio) AudioUtil::PlayClip2D(FlareUpAudio, 1, FlareUpAudioDelay);
}
void CardExtraEffect::PlayFlareUp(float delay) {
    CallLater(delay, [this] { PlayFlareUp(); });
}
void CardExtraEffect::PlayFlareUpMinor(Callback middle, Callback complete) {
    Play("FlareUpMinor", std::move(middle), std::move(complete));
    if (FlareUpMinorAudio) AudioUtil::PlayClip2D(FlareUpMinorAudio, 1, FlareUpMinorAudioDelay);
}
void CardExtraEffect::PlayGoldFlare(Callback middle, Callback complete) {
    Play("GoldFlare", std::move(middle), std::move(complete));
}
void CardExtraEffect::PlayMist() {
    // This bypasses Play and leaves _plays as it is, so a destruction that is already pending
    // still takes place.
    if (Animator) Animator->SetTrigger("MistGlow");
}

// ---- start and end ----

void CardExtraEffect::OnCreated() {
    if (Animator) Animator->KeepState = true;
}
void CardExtraEffect::OnDisabled() {
    _end.Look();
    // A new play within this time changes _plays and thereby saves the flare.
    CallLater(HiddenTime, [this, plays = _plays] {
        if (plays == _plays) engine::Destroy(Host());
    });
}
void CardExtraEffect::OnTakenBack() {
    _end.Release();
    engine::Destroy(Host());
}
