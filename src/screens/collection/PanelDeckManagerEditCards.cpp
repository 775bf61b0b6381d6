// The selected card: the panel on it that adds and removes copies, the reason why no more can be added, and
// tooltips for the cards that its text names.
#include "cards/widget/GUICard.h"
#include "engine/core/Clock.h"
#include "engine/ui/Label.h"
#include "foundation/sound/AudioUtil.h"
#include "gui/boxes/PopupAnimText.h"
#include "gui/buttons/GUIButton.h"
#include "gui/elements/UIFader.h"
#include "gui/lists/ScrollInfinite.h"
#include "gui/lists/ScrollListSelector.h"
#include "screens/collection/PanelDeckManagerEdit.h"
#include "state/campaign/ServerCampaign.h"
#include "state/campaign/ServerDeck.h"
#include "state/cards/ServerCard.h"
#include "state/codes/ServerConst.h"
#include "state/hub/GameManager.h"
#include "state/rules/ServerRules.h"

#include <utility>

using Quillvane::GameManager;

namespace {

constexpr float PanelFadeIn = 0.1F, PanelFadeOut = 0.2F;
// Seconds before the next new card opens, so that surplus taps on "add" don't add that card, too.
constexpr float TakenPause = 0.4F;
constexpr int32_t CopiesAllowed = 4;

}  // namespace

void PanelDeckManagerEdit::StartButtonPanel() {
    CardList2->Selector()->SelectionChanged.Add(this, [this](int count) { OnSelectionChanged(count); });
    // The panel is a child of its card's widget: takes it back before the list uses the widget for another
    // card.
    CardList2->ScrollListItemSet.Add(this, [this](ListItem& item) {
        if (ButtonPanel->Host().IsBelow(item.Host())) TakeBackButtonPanel();
    });
}

std::shared_ptr<ServerCard> PanelDeckManagerEdit::SelectedCard() const {
    return CardList2->GetBackingItem<ServerCard>(CardList2->Selector()->FirstSelectedIndex());
}

// ---- the panel --------------------------------------------------------------------------------------------

void PanelDeckManagerEdit::ClickCard(ListItem* item) {
    ClearTooltips();
    auto* shown = dynamic_cast<GUICard*>(item);
    if (!shown || !shown->Card) return ButtonPanel->Fade(0, PanelFadeOut, 0, true);
    // A tap meant for a card that has just opened by itself does not close it again.
    const bool hasJustOpened = std::exchange(_openedByItself, nullptr) == shown->Card;
    if (hasJustOpened && !shown->Selected()) return shown->Click();
    ShowTooltips(*shown);
    engine::RectTransform& place = *ButtonPanel->Host().Rect();
    ButtonPanel->Host().SetParent(shown->PanelHookIn.Get(), engine::Keep::Local);
    place.SetLocalScale(1);
    place.SetLocalAngles({0, 0, 0});
    place.SetAnchoredPosition({0, 0});
    place.SetSizeDelta({0, 0});
    ButtonPanel->Fade(0, PanelFadeIn, 1, true);
    RefreshButtonPanel();
}

void PanelDeckManagerEdit::OnSelectionChanged(int count) {
    const auto card = SelectedCard();
    if (count < 1 || !card) {
        ButtonPanel->Fade(0, PanelFadeOut, 0, true);
        return ClearTooltips();
    }
    AudioUtil::PlayClip2D(SelectCardSound, 1);
    ButtonPanel->Fade(0, PanelFadeIn, 1, true);
    EnableButtons(*card, false);
}

void PanelDeckManagerEdit::TakeBackButtonPanel() {
    ButtonPanel->Host().SetParent(DeckBuildInterface.Get(), engine::Keep::Local);
    ButtonPanel->SetOpacity(0);
    ClearTooltips();
}

void PanelDeckManagerEdit::ClearSelection() {
    CardList2->Selector()->ClearAllSelections();
    TakeBackButtonPanel();
}

void PanelDeckManagerEdit::EnableButtons(const ServerCard& card, bool instant) {
    ButtonAdd->SetEnabled(CurrentDeck->CanAddCard(card), instant);
    ButtonRemove->SetEnabled(CurrentDeck->GetCardNumber(card.CardID) >= 1, instant);
}

void PanelDeckManagerEdit::RefreshButtonPanel() {
    const auto card = SelectedCard();
    if (!card) {
        ButtonPanel->SetOpacity(0);
        return ClearTooltips();
    }
    const int32_t copies = CurrentDeck->GetCardNumber(card->CardID);
    ButtonPanelCounter->Host().SetActive(copies > 0);
    ButtonPanelCounter->SetText(std::to_string(copies));
    EnableButtons(*card, true);
    const std::string refusal = CurrentDeck->CanAddCard(*card) ? "" : WhyNotAdded(*card);
    ButtonPanelHelpText->Host().Parent()->SetActive(!refusal.empty());
    ButtonPanelHelpText->SetText(refusal);
}

// The rule by which the deck takes no more copies of the card; empty if the player just has no more copies.
// For a mythic card, always the rule on mythic cards.
std::string PanelDeckManagerEdit::WhyNotAdded(const ServerCard& card) const {
    const int32_t most = GameManager::Rules()->DeckSizeMaximum;
    if (card.Rarity == ServerConst::Mythic)
        return "<b>" + std::to_string(ServerConst::MythicAllowedPerClassInDeck) +
               " Mythic cards per class allowed.";
    if (CurrentDeck->GetCardNumber(card.CardID) == CopiesAllowed) return "<b>4 copies of a card allowed.";
    if (CurrentDeck->CardCount >= most) return "<b>Max " + std::to_string(most) + " cards allowed.";
    return {};
}

void PanelDeckManagerEdit::ClickAddCard() {
    const auto card = SelectedCard();
    if (card) CurrentDeck->AddCard(card->CardID);
    ShowCopiesChanged();
    const bool leadsOn = ContinueFromGame && card && card->MarkAsNew();
    if (leadsOn && !CurrentDeck->CanAddCard(*card)) StartRoutine(GoOnToNewCard(card));
}

void PanelDeckManagerEdit::ClickRemoveCard() {
    if (const auto card = SelectedCard()) CurrentDeck->RemoveCard(card->CardID);
    ShowCopiesChanged();
}

void PanelDeckManagerEdit::ShowCopiesChanged() {
    if (SelectedCard()) {
        CardList2->RefreshItems();
        RefreshButtonPanel();
    }
    UpdateCardCounts();
}

// ---- from one new card to the next ------------------------------------------------------------------------

int PanelDeckManagerEdit::SlotWithNewCards() const {
    for (int slot = 0; slot < ServerDeck::HeroSlots; ++slot) {
        const HeroClass hero = CurrentDeck->GetSlotClass(slot);
        if (hero != HeroClass::None && CurrentDeck->IsSlotVisible(slot) && CurrentDeck->HasNewCards(hero))
            return slot;
    }
    return -1;
}

int PanelDeckManagerEdit::NextNewCard() const {
    for (int i = 0; const auto card = CardList2->GetBackingItem<ServerCard>(i); ++i)
        if (card->MarkAsNew() && CurrentDeck->CanAddCard(*card)) return i;
    return -1;
}

bool PanelDeckManagerEdit::ShowNewCards() {
    const int slot = SlotWithNewCards();
    if (slot >= 0) ClickHeroSlot(slot);
    return slot >= 0;
}

// Opens the next new card, unless the player has selected another one.
engine::Routine PanelDeckManagerEdit::GoOnToNewCard(std::shared_ptr<ServerCard> taken) {
    co_await engine::Seconds(TakenPause);
    if (SelectedCard() != taken || CurrentDeck->CanAddCard(*taken)) co_return;
    if (NextNewCard() < 0 && !ShowNewCards()) co_return;
    const int next = NextNewCard();
    if (next < 0) co_return;
    CardList2->BringIntoView(next);
    co_await engine::NextFrame();
    ListItem* item = CardList2->GetListItem(next);
    if (!item || item->Selected()) co_return;
    item->Click();
    _openedByItself = SelectedCard();
    engine::Glance::Startle();  // a tap right now was meant for the card that was open before
}

// ---- cards that its text names --------------------------------------------------------------------------

void PanelDeckManagerEdit::ShowTooltips(const GUICard& shown) {
    if (shown.Card->PlayToolTips.empty()) return;
    engine::Transform& place = TooltipContainer->Transform();
    glm::vec3 at = place.Position();
    at.x = shown.Host().Transform().Position().x;
    place.SetPosition(at);
    for (const int32_t id : shown.Card->PlayToolTips)
        if (const auto card = GameManager::Campaign()->GetCard(id, false)) {
            engine::Object& tip = engine::Copy(TooltipTemplate->Host(), TooltipContainer.Get());
            tip.Transform().SetLocalScale(1);
            tip.Get<PopupAnimText>()->Init(card->Name, card->Text);
        }
}

void PanelDeckManagerEdit::ClearTooltips() {
    for (engine::Object* tip : TooltipContainer->Children()) engine::Destroy(*tip);
}
