/*
 * Puts the gained cards over the board and takes them away again. Show hides the hand and keeps
 * references to the display's widgets, which the static helpers can hide, light up or number one
 * by one; Hide reverses this. Without a display, neither of the two touches the hand.
 */
#include "battle/actions/choices/AwardDisplay.h"

#include "battle/board/BattlePanel.h"
#include "cards/hand/GUICardListDisplay.h"
#include "cards/widget/CardExtraEffect.h"
#include "cards/widget/GUICard.h"
#include "engine/ui/Label.h"
#include "foundation/look/CardConfig.h"
#include "state/cards/ServerCard.h"

void AwardDisplay::Show(const std::string& title, const RecordList<ServerCard>& cards) {
    _display = BattlePanel::Instance().DisplayCardsInfo(title, cards);
    _cards.clear();
    if (!_display) return;
    BattlePanel::Instance().HidePlayerCards({});  // the display would cover half of the hand
    for (GUICard* card : _display->GetCards()) _cards.emplace_back(*card);
}

void AwardDisplay::Hide() {
    // This must come before the references are cleared; a reference that has gone empty is passed
    // over.
    for (const CardRef& card : _cards)
        if (card) Reveal(*card, true);  // the same widgets show other cards later
    _cards.clear();
    if (!_display) return;
    _display->Hide();
    _display = nullptr;
    BattlePanel::Instance().ShowPlayerCards();
}

// A hidden card keeps its place among the others.
void AwardDisplay::Reveal(GUICard& card, bool reveal) {
    if (card.Content) card.Content->SetActive(reveal);
}

void AwardDisplay::PlayFlare(GUICard& card, std::function<void()> complete) {
    const engine::Object* source =
        CardConfig::Instance ? CardConfig::Instance->GlowExtraEffectHookIn.Get() : nullptr;
    if (source) CardExtraEffect::AddToCard(*source, card)->PlayFlareUp({}, std::move(complete));
}

void AwardDisplay::ShowNumber(GUICard& card) {
    engine::Label* number = card.NumberDeck.Get();
    if (!number || !card.Card) return;
    // A Number of 3 shows "x 3"; for 1 or less the label is hidden, though its text is still set.
    number->Host().SetActive(card.Card->Number > 1);
    number->SetText("x " + std::to_string(card.Card->Number));
    number->SetAcross(engine::TextAcross::Center);
    number->SetDown(engine::TextDown::Bottom);
}
