// The values that change on a card: its markers, the turns that it has left, the number of copies.
#include "cards/hookins/HookIn.h"
#include "cards/widget/GUICard.h"
#include "engine/animation/Animator.h"
#include "foundation/look/CardConfig.h"
#include "foundation/sound/AudioUtil.h"
#include "foundation/text/Util.h"
#include "state/cards/ServerCard.h"

// Hook-ins are told even when the widget has no card, while markers and timer are left as they
// were.
void GUICard::RefreshDynamicValues() {
    if (Card) {
        ShowMarkers();
        ShowTimer();
    }
    TellHookIns([](HookIn& hookIn) { hookIn.Refresh(); });
}

// ---- markers ----

void GUICard::ShowMarkers() {
    if (!MarkerPanel) return;
    const bool isInnate = Card->MainType == CardMainType::Innate;
    // An innate card carries its markers 235 units lower than other cards.
    MarkerPanel->Transform().SetLocalPosition({0, isInnate ? -235 : 0, 0});
    MarkerPanel->SetActive(Card->Markers > 0);
    // The first `Markers` children are lit: with 3 markers and 5 pips these are the children 0, 1
    // and 2. More markers than pips light them all.
    for (int i = 0; i < MarkerPanel->ChildCount(); ++i) MarkerPanel->Child(i)->SetActive(i < Card->Markers);
}

void GUICard::UpdateMarkersAnimate(int newValue) {
    // Must come before the new start. A routine that is cut short still writes its own number
    // through NewMarkers, and that must not land on top of the newer one.
    _markers.Stop();
    if (!Card) return;
    // A hidden card has nothing to animate, so its record gets the number at once; the pips follow
    // at the next ShowMarkers.
    if (MarkerPanel && Host().IsActiveInTree())
        _markers = StartRoutine(DoUpdateMarkersAnimate(newValue));
    else
        Card->Markers = newValue;
}

namespace {

// Writes the new number to the record, even if the animation is cut short.
struct NewMarkers {
    NewMarkers(std::shared_ptr<ServerCard> card, int value) : Card(std::move(card)), Value(value) {}
    // The destructor writes to the record, so a copy would write a second time when it ends.
    NewMarkers(const NewMarkers&) = delete;
    NewMarkers& operator=(const NewMarkers&) = delete;
    ~NewMarkers() { Card->Markers = Value; }
    // Shares the record, so that it still exists at the end even if the widget has moved on to
    // another card.
    std::shared_ptr<ServerCard> Card;
    int Value;
};

}  // namespace

engine::Routine GUICard::DoUpdateMarkersAnimate(int newValue) {
    const NewMarkers atTheEnd(Card, newValue);
    co_await engine::RealSeconds(0.3);
    MarkerPanel->SetActive(true);
    const int pips = MarkerPanel->ChildCount();
    // Lights the missing pips from left to right and passes lit ones without a wait. From 1 to 3
    // markers, the pips 1 and 2 take 0.6 seconds each, after the 0.3 at the start.
    for (int i = 0; i < std::min(newValue, pips); ++i) {
        if (MarkerPanel->Child(i)->IsActive()) continue;
        co_await engine::RealSeconds(0.4);
        ShowMarkerGlow(*MarkerPanel->Child(i), true);
        co_await engine::RealSeconds(0.2);
        MarkerPanel->Child(i)->SetActive(true);
    }
    // Puts out surplus pips from the last one down: from 3 to 1 marker, pip 2 goes first, then pip
    // 1. The lower bound of 0 keeps a negative number from leading to a child below 0.
    for (int i = pips - 1; i >= std::max(newValue, 0); --i) {
        if (!MarkerPanel->Child(i)->IsActive()) continue;
        co_await engine::RealSeconds(0.4);
        ShowMarkerGlow(*MarkerPanel->Child(i), false);
        co_await engine::RealSeconds(0.2);
        MarkerPanel->Child(i)->SetActive(false);
    }
}

// The glow hangs under Content but takes the position of the pip. The sound does not depend on it:
// it plays even if no glow could be made.
void GUICard::ShowMarkerGlow(const engine::Object& pip, bool gained) {
    const CardConfig* config = CardConfig::Instance.Get();
    if (!config) return;
    if (config->CardMarkerGlow && Content) {
        engine::Object& glow = engine::Copy(*config->CardMarkerGlow, Content.Get());
        glow.Transform().SetPosition(pip.Transform().Position());
        if (auto* animator = glow.Get<engine::Animator>()) animator->SetInt("Type", gained ? 0 : 1);
    }
    AudioUtil::PlayClip2D(gained ? config->SoundCardMakerGlow : config->SoundCardMakerShade, 1);
}

// ---- turns left ----

engine::Object* GUICard::TimerFrame() const { return TimerCircle ? TimerCircle->Host().Parent() : nullptr; }

void GUICard::ShowTimer() {
    engine::Object* frame = TimerFrame();
    if (!frame) return;
    const int total = Card->ExpireCountTotal;
    // Only a card in play that lasts at least 2 turns has a timer.
    if (Card->InPlayTargetID < 0 || total < 2) return frame->SetActive(false);
    const CardConfig* config = CardConfig::Instance.Get();
    // The list of circles begins with the one for 2 turns. A card with 3 of 5 turns left takes the
    // circle at index 3, filled to 0.6.
    const auto circle = static_cast<size_t>(total - 2);
    if (!config || circle >= config->TimerCircles.size()) return;
    frame->SetActive(true);
    if (auto* back = frame->Child(0)->Get<engine::Image>()) back->SetSprite(config->TimerCircles[circle]);
    TimerCircle->SetSprite(config->TimerCircles[circle]);
    TimerCircle->SetFillAmount(static_cast<float>(Card->ExpireCount) / static_cast<float>(total));
}

// ---- number of copies ----

void GUICard::UpdateCardNumber(bool show, bool showIfZero, const ServerCard* useNumberFromCard) {
    if (!NumberTotalReg || !NumberTotalUpg) return;
    engine::Object& regular = *NumberTotalReg->Host().Parent();
    engine::Object& upgraded = *NumberTotalUpg->Host().Parent();
    const auto isCounted = [](const ServerCard& card) {
        using enum CardMainType;
        return card.MainType == Ability || card.MainType == Consumable || card.MainType == Equipment ||
               card.MainType == Resource;
    };
    // Another record may supply the numbers, but whether copies are counted at all depends on the
    // type of this widget's own card.
    const ServerCard* counted = useNumberFromCard ? useNumberFromCard : Card.get();
    show = show && Card && isCounted(*Card) && (counted->Number > 0 || showIfZero);
    regular.Parent()->SetActive(show);
    if (!show) return;
    // The two numbers split the copies: 5 copies with 2 upgraded show 2 and 3. If all are upgraded
    // the regular number is hidden; with no copies at all it stays, to show the zero.
    const int left = counted->Number - counted->NumberUpgraded;
    upgraded.SetActive(counted->NumberUpgraded > 0);
    NumberTotalUpg->SetText(std::to_string(counted->NumberUpgraded));
    regular.SetActive(left > 0 || counted->NumberUpgraded == 0);
    NumberTotalReg->SetText(Util::ToGUI(left));
}
