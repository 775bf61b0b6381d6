// Showing cards over the board, and handling taps on them.
#include "cards/hand/GUICardListDisplay.h"

#include "cards/CardTable.h"
#include "cards/widget/CardGlowManager.h"
#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"
#include "engine/core/Surely.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "gui/buttons/GUIButton.h"
#include "gui/follow/GUILookAndStretch.h"
#include "state/cards/ServerCard.h"

AUTHORED(GUICardListDisplay, GUICardList, TitleBack, CardLabelBack, TitleText, CardLabel, DiscardReason,
         DiscardVeil, SubmitButton, TooltipContainer, TooltipTemplate, GlowLines, TextColorMessage,
         TextColorError, BackColorMessage, BackColorWarning, AvoidHeroCardDistance, MessageKillTrigger,
         MessageCardActive, MessageDeathCondition, SoundGlowLine, SoundKillTrigger, SoundCardActive,
         SoundDeathCondition, ClickSubmitButton);

using Glow = CardGlowManager::GlowColorOption;

namespace {

void SetGlow(GUICard& card, Glow color) {
    if (card.GlowManager)
        card.GlowManager->SetGlowStyle(color, CardGlowManager::GlowAnimationOption::Fast, 1);
}

}  // namespace

void GUICardListDisplay::DoAwake() {
    GUICardList::DoAwake();
    // The height with one row is kept once, before anything stretches the display. Show and
    // LayInTwoRows both start from it, so the extra height does not add up from one showing to the
    // next.
    _height = Host().Rect()->Size().y;
}

// ---- show and hide ----

void GUICardListDisplay::Show(DisplayTypeOption displayType, const std::string& text) {
    // The same display serves all types, so what an earlier showing may have left behind is put
    // back first: banners, place, tool tips, strips, button, height and row.
    ++_showing;
    HideBanners();
    // A trigger keeps the place that the display has now, so it can stay beside a unit.
    if (displayType != DisplayTypeOption::Trigger) MoveToShowTarget(nullptr);
    HideTooltips();
    SetTakesTaps(true);
    _interactable = true;
    Host().SetActive(true);
    if (CardLabelBack) CardLabelBack->Host().SetActive(false);
    if (SubmitButton) SubmitButton->Host().SetActive(false);
    if (DiscardReason) DiscardReason->Host().Parent()->SetActive(false);
    if (DiscardVeil) DiscardVeil->SetActive(displayType == DisplayTypeOption::Discard);
    SetHeight(_height);
    // LayInTwoRows switches the row off; without this the next cards would not be laid out.
    if (Row()) Row()->SetOn(true);
    // Set before the calls below, since PrepareCards, FilterCards and ShowCards all read it.
    DisplayType = displayType;
    FilterHero = displayType == DisplayTypeOption::Cast ? CardTable::Instance().SelectedHero() : nullptr;
    PrepareCards();
    ShowTitle(text);
    // Has to follow PrepareCards, which switches the glow off and all buttons on and would undo
    // the result.
    if (displayType == DisplayTypeOption::Cast || displayType == DisplayTypeOption::Discard) FilterCards();
    if (displayType != DisplayTypeOption::Replay) ShowCards();
    DisplayShow.Raise();
}

// Resets the widgets: a single card that replaces another one is shown by the same widget.
void GUICardListDisplay::PrepareCards() {
    UnselectAll();
    for (GUICard* card : GetCards()) {
        card->ResetToStartState();
        card->RefreshDisplayObject();
        card->SetShadeColor(engine::Color::White());
        card->SetGlowing(false);
        card->ButtonEnabled(true);
        if (card->CardAnimator) card->CardAnimator->ShowFaceUp(DisplayType != DisplayTypeOption::Facedown);
    }
}

void GUICardListDisplay::ShowCards() {
    const std::vector<GUICard*> cards = GetCards();
    // A trigger is about the first card only: it glows gold, and its markers change visibly to the
    // temporary ones if these differ.
    if (DisplayType == DisplayTypeOption::Trigger && !cards.empty()) {
        GUICard& card = *cards.front();
        SetGlow(card, Glow::Gold);
        card.SetGlowing(true);
        if (card.Card && card.Card->Markers != card.Card->MarkersTemp)
            card.UpdateMarkersAnimate(card.Card->MarkersTemp);
    }
    for (GUICard* card : cards)
        if (card->CardAnimator) card->CardAnimator->PlayPopIn({});
    if (DisplayType == DisplayTypeOption::Cast) ShowTooltips();
}

// Cards lie side by side as long as the row is wide enough, and then overlap.
std::optional<float> GUICardListDisplay::SpacingFor(size_t count) const {
    if (!Row() || count < 2) return {};
    const float room = Content->Rect()->Size().x - ItemPreferredWidth;
    // For example, with a content 1000 wide, cards of 200 and a base spacing of 20, five cards get
    // a step of min(800 / 4, 220) = 200, so a spacing of 0. Nine cards get a step of 100, so a
    // spacing of -100, and overlap. The step does not fall below Finger, even if the row then
    // becomes wider than its content.
    const float step = std::min(room / static_cast<float>(count - 1), ItemPreferredWidth + BaseSpacing());
    return std::max(step, Finger) - ItemPreferredWidth;
}

// Lays many cards in two rows, so that the player can read all of them before he chooses.
void GUICardListDisplay::LayInTwoRows() {
    constexpr float Width = 208, Apart = 157, Taller = 240;
    const std::vector<GUICard*> cards = GetCards();
    // A spacing of 0 or more means that the cards do not overlap, so one row is enough.
    if (!Row() || cards.size() < 2 || Row()->Spacing() >= 0) return;
    const float room = Content->Rect()->Size().x - Width;
    Row()->SetSpacing(std::max(room / static_cast<float>(cards.size() - 1), Finger) - Width);
    for (GUICard* card : cards) card->SetWidth(Width);
    // The layout has to run now, with the new width and spacing, because the loop below reads the
    // places it gives and the row is switched off next.
    engine::Layout::Now(*Content);
    Row()->SetOn(false);  // the layout would bring the cards back into one line
    // Cards go up and down in turn: the first by 157, the second by -157, the third by 157 again.
    // Neighbours in the same row are thus two steps apart; with a step of 120 that is 240, more
    // than the width of 208, so they no longer overlap.
    float above = Apart;
    for (GUICard* card : cards) {
        engine::RectTransform& place = *card->Host().Rect();
        place.SetAnchoredPosition(place.AnchoredPosition() + glm::vec2(0, above));
        card->Content->Rect()->SetAngles({0, 0, 0});
        above = -above;
    }
    SetHeight(_height + Taller);
}

void GUICardListDisplay::SetHeight(float height) {
    engine::RectTransform& place = *Host().Rect();
    place.SetSize({place.Size().x, height});
}

// The event comes last, so its listeners find the display already cleared and switched off.
void GUICardListDisplay::Hide() {
    HideGlowLines();
    Clear();
    Host().SetActive(false);
    DisplayHide.Raise();
}

bool GUICardListDisplay::Visible() const { return _interactable && Host().IsActive(); }
GUICard* GUICardListDisplay::CardToCast() const {
    const std::vector<GUICard*> cards = GetCards();
    const bool isOne = Visible() && DisplayType == DisplayTypeOption::Cast && cards.size() == 1;
    // The button tells whether the card may be played, since FilterCards switches it by CanPlay.
    // OnClickCard switches it off again, so a card that is being played no longer counts.
    return isOne && cards.front()->Button->IsOn() ? cards.front() : nullptr;
}

bool GUICardListDisplay::TapAgain(const RecordList<ServerCard>& opened) {
    GUICard* card = CardToCast();
    // The opened cards have to be exactly this one record; a list with further cards does not
    // match.
    if (!card || opened != RecordList<ServerCard>{card->Card}) return false;
    OnClickCard(*card);
    return true;
}

// The number comes from the address of the card's record, so it is the same as long as the same
// card would be played; 0 means that a tap plays nothing.
size_t GUICardListDisplay::MeaningOfNextTap() const {
    const GUICard* card = CardToCast();
    return card ? std::hash<const void*>()(card->Card.get()) : 0;
}

void GUICardListDisplay::DisableInteraction() { _interactable = false; }
void GUICardListDisplay::SetTakesTaps(bool takes) {
    if (auto* group = Host().Get<engine::CanvasGroup>()) group->SetInteractable(takes);
}

// ---- playing a card ----

void GUICardListDisplay::FilterCards() {
    for (GUICard* card : GetCards()) {
        std::string message;
        const bool canPlay = CanPlay(*card, message);
        if (DisplayType == DisplayTypeOption::Discard) {
            SetGlow(*card, Glow::Red);
        } else if (DisplayType == DisplayTypeOption::Cast) {
            SetGlow(*card, Glow::Blue);
            card->SetGlowing(canPlay);
            card->ButtonEnabled(canPlay);
            // A card that can be played may still have no use for this hero. The player is then
            // told why, but the button stays on.
            if (canPlay && FilterHero) message = GUICard::WhyInVain(*card->Card, *FilterHero);
            // There is one strip for all cards, so with several messages the last one stays.
            if (!message.empty()) ShowMessage(message);
        }
    }
}

void GUICardListDisplay::OnClickCard(GUICard& card) {
    if (DisplayType == DisplayTypeOption::Discard) {
        SelectItem(card);
        RefreshSubmitButton();
    } else if (DisplayType == DisplayTypeOption::Cast) {
        // Button and taps are switched off before the card is played, so that a quick second tap
        // cannot play it again.
        card.ButtonEnabled(false);
        SetTakesTaps(false);
        HideTooltips();
        CardTable::Instance().PlayCard(card.Card);
    } else {
        ShowMessage("Select a hero\nto play card");
    }
}

bool GUICardListDisplay::CastCard(const std::shared_ptr<ServerCard>& card, bool complete,
                                  std::function<void()> done) {
    GUICard* cast = GetItem<GUICard>([&](ListItem& item) {
        const auto* shown = dynamic_cast<GUICard*>(&item);
        return shown && shown->Card == card;
    });
    if (!Visible() || !cast || !cast->CardAnimator) return false;
    // Visible() is false from here on, so a second call for the same card returns false and does
    // not start the animation again.
    DisableInteraction();
    if (!complete) HideText();
    if (cast->GlowManager) {
        cast->GlowManager->FadeGlow(0.5f, 0);
        cast->GlowManager->ShowCardCastGlimmer();
    }
    // If showing 4 is cast and Show has made it 5 before the animation ends, the new cards stay,
    // but `done` is still called. It comes after Hide, so it may show the next cards here.
    const auto end = engine::Surely(*this, [this, showing = _showing, done = std::move(done)] {
        if (showing == _showing) Hide();
        if (done) done();
    });
    cast->CardAnimator->PlayCastCardShort(complete, [end](GUICardAnimator*) { end(); });
    return true;
}

// ---- choosing cards to discard ----

void GUICardListDisplay::ShowDiscard(int discardNumber, DiscardSelected submitCallback,
                                     const std::string& reason) {
    MaxSelectedItems = discardNumber;
    _discardSubmitCallback = std::move(submitCallback);
    std::string title = "Discard cards";
    if (discardNumber > 0)
        title = "Discard " + std::to_string(discardNumber) + (discardNumber == 1 ? " card" : " cards");
    Show(DisplayTypeOption::Discard, title);
    // Show resets the height and the row and hides the reason and the button, so all of these are
    // set only after it.
    LayInTwoRows();
    if (DiscardReason) {
        DiscardReason->Host().Parent()->SetActive(!reason.empty());
        DiscardReason->SetText(reason);
    }
    if (!SubmitButton) return;
    SubmitButton->Host().SetActive(true);
    // Nothing is chosen yet; RefreshSubmitButton enables the button after a click on a card.
    SubmitButton->SetEnabled(false, true);
}

void GUICardListDisplay::RefreshSubmitButton() {
    const int chosen = SelectedCount();
    // With a number of 2, one chosen card is not enough and two are; with -1, one card or more
    // will do. An empty choice cannot be submitted in either case.
    const bool enough = MaxSelectedItems < 0 ? chosen > 0 : chosen > 0 && chosen == MaxSelectedItems;
    if (SubmitButton) SubmitButton->SetEnabled(enough, false);
}

// The answer may show the next cards here, so this showing ends first.
void GUICardListDisplay::ClickSubmitButton() {
    // Collected before Hide, which clears the list.
    RecordList<ServerCard> chosen;
    for (const GUICard* card : GetCards())
        if (card->Selected()) chosen.push_back(card->Card);
    DiscardSelected answer;
    // The callback is taken out of its member, so it answers only once, and the answer may set a
    // new one through ShowDiscard. For other display types the click only hides the display.
    if (DisplayType == DisplayTypeOption::Discard) answer = std::exchange(_discardSubmitCallback, nullptr);
    Hide();
    if (answer) answer(chosen);
}
