// The cards that the deck can take: which of them the list shows, in which order, and how each looks.
#include "cards/filter/ModalCardFilterBox.h"
#include "cards/widget/CardGlowManager.h"
#include "cards/widget/GUICard.h"
#include "engine/ui/Label.h"
#include "foundation/look/CardConfig.h"
#include "gui/buttons/GUIButton.h"
#include "gui/lists/ScrollInfinite.h"
#include "gui/lists/ScrollListSelector.h"
#include "screens/collection/PanelDeckManagerEdit.h"
#include "screens/collection/SubPanelEquipment.h"
#include "state/campaign/ServerCampaign.h"
#include "state/campaign/ServerDeck.h"
#include "state/cards/ServerCard.h"
#include "state/hub/GameManager.h"

#include <algorithm>

namespace {

// Builds the list of cards in two stages. RefreshBaseCardList takes from the campaign the cards
// that suit the classes in the deck and hands them to CurrentDeck; UpdateCardList narrows that
// pool with FilterCard, sorts it by _choice and gives it to CardList2, whose handlers dress each
// widget through UpdateCardInfo. The buttons for order, class and ownership change _choice and
// then run UpdateCardList again, while the chosen tags are kept by ModalCardFilterBox. StartList
// has to connect the handlers before the list is first filled.
constexpr engine::Color NumberColor{1, 1, 1}, NumberColorFull{0.6F, 0.6F, 0.6F};

// Decides only what enters the pool. FilterCard later tests Type, a different field from MainType,
// so a card in the pool is not necessarily listed.
bool IsOffered(const ServerCard& card) {
    return card.Number >= 1 &&
           (card.MainType == CardMainType::Ability || card.MainType == CardMainType::Equipment);
}

// Works on its own copy, so the shared colors in CardConfig stay as they are. Each channel is
// halved: a red of 0.8 becomes 0.4.
engine::ColorBlock Dimmed(engine::ColorBlock colors) {
    for (engine::Color* color : {&colors.Normal, &colors.Highlighted, &colors.Pressed, &colors.Disabled})
        *color = *color * engine::Color{0.5F, 0.5F, 0.5F};
    return colors;
}

// The static empty list gives callers a valid reference even while there is no filter box, so they
// need not check for one.
const std::vector<CardFilterType>& ChosenTags() {
    static const std::vector<CardFilterType> none;
    return ModalCardFilterBox::Instance ? ModalCardFilterBox::Instance->CurrentFilters : none;
}

}  // namespace

void PanelDeckManagerEdit::StartList() {
    CardList2->InitializeItemHandler.push_back(
        [](ListItem& item) { dynamic_cast<GUICard&>(item).ShowUpgradedIfAny = true; });
    // Runs for RefreshItems as well, which is how a changed number of copies reaches the widgets.
    CardList2->RefreshItemHandler = [this](ListItem& item) { UpdateCardInfo(item); };
    CardList2->ClickItemHandler = [this](ListItem& item) { ClickCard(&item); };
    CardList2->AdjustItemFunction = &GUICard::Adjust_LongList;
    // Glow and number depend on the selection, so a card is dressed again whenever it is selected
    // or deselected.
    CardList2->Selector()->ItemSelectChange.Add(this, [this](ListItem* item, bool) {
        if (item) UpdateCardInfo(*item);
    });
}

// ---- what is on offer -------------------------------------------------------------------------------------

void PanelDeckManagerEdit::RefreshBaseCardList() {
    RecordList<ServerCard> pool;
    for (const auto& [id, card] : Quillvane::GameManager::Campaign()->Cards)
        if (IsOffered(*card) && CurrentDeck->Classes.Has(card->Class)) pool.push_back(card);
    if (!ChosenTags().empty())  // cards that came after the choice have no tags yet
        for (const auto& card : pool) card->InitFilterTags();
    CurrentDeck->OfferCards(std::move(pool));
}

void PanelDeckManagerEdit::UpdateCardList() {
    // Only an empty pool is rebuilt here. Whoever changes the heroes has to call
    // RefreshBaseCardList himself, or the cards of the old classes stay on offer.
    if (CurrentDeck->CardsAvailable.empty()) RefreshBaseCardList();
    // Comes before SetList: the selection is an index, which would point to a different card in
    // the new list, and the button panel still hangs on a widget of the old one.
    ClearSelection();
    UpdateCardCounts();
    const bool hasHero = CurrentDeck->GetHeroCount() > 0;
    CardList2->Host().SetActive(hasHero);
    NoCards->Host().SetActive(false);
    if (!hasHero) return;
    std::vector<std::shared_ptr<ServerCard>> cards;
    std::ranges::copy_if(CurrentDeck->CardsAvailable, std::back_inserter(cards),
                         [this](const auto& card) { return FilterCard(*card); });
    // Cards that the chosen order ranks as equal keep their order from the pool.
    std::ranges::stable_sort(cards,
                             [this](const auto& a, const auto& b) { return _choice.IsBefore(*a, *b); });
    CardList2->SetList(MakeListObjects(cards));
    NoCards->Host().SetActive(cards.empty());
    NoCards->SetText(ChosenTags().empty() ? "No cards match your filter."
                                          : "No cards have the tags that you chose.");
}

bool PanelDeckManagerEdit::FilterCard(const ServerCard& card) const {
    return card.Type == ServerCard::CardType::Ability && !FilterThatHides(card);
}

PanelDeckManagerEdit::Part PanelDeckManagerEdit::FilterThatHides(const ServerCard& card) const {
    // Ownership and class are asked first, so the button for tags is returned only for a card that
    // passes both.
    switch (_choice.FilterThatHides(card, *CurrentDeck)) {
        case CardChoice::Filter::Own:
            return LabelFilterOwn->Host().Parent();
        case CardChoice::Filter::Class:
            return ButtonClassFilter;
        case CardChoice::Filter::None:
            break;
    }
    return HasChosenTags(card) ? Part() : ButtonTagFilter;
}

bool PanelDeckManagerEdit::HasChosenTags(const ServerCard& card) const {
    // One matching tag is enough: with two tags chosen, a card that has just one of them is
    // listed.
    return ChosenTags().empty() || !ButtonTagFilter->IsActive() ||
           std::ranges::any_of(ChosenTags(), [&](auto tag) { return card.HasCardFilterTag(tag); });
}

// ---- the player's choice ----------------------------------------------------------------------------------

void PanelDeckManagerEdit::RefreshFilter() { LabelFilterOwn->SetText(engine::EnumName(_choice.Own)); }

void PanelDeckManagerEdit::ClickSort() {
    _choice.ClickSort();
    LabelSort->SetText(_choice.SortLabel());
    UpdateCardList();
}

void PanelDeckManagerEdit::ClickFilter() {
    _choice.ClickFilter(*CurrentDeck);
    // The marks on the heroes follow the chosen class.
    RefreshHeroButtons();
    UpdateCardList();
}

void PanelDeckManagerEdit::ClickFilterOwn() {
    _choice.ClickFilterOwn();
    RefreshFilter();
    UpdateCardList();
}

void PanelDeckManagerEdit::ShowFilter() {
    if (ModalCardFilterBox::Instance)
        ModalCardFilterBox::Instance->Show([this] {
            // The lower half may show something else by the time the box reports back, and then
            // there is no card list to update.
            if (_currentSelectList == SelectList::DeckCards) UpdateCardList();
        });
}

// ---- one card ---------------------------------------------------------------------------------------------

void PanelDeckManagerEdit::UpdateCardInfo(ListItem& item) {
    auto* shown = dynamic_cast<GUICard*>(&item);
    if (!shown || !shown->Card) return;
    const ServerCard& card = *shown->Card;
    const int32_t copies = CurrentDeck->GetCardNumber(card.CardID);
    const bool isInDeck = copies >= 1;

    shown->GlowManager->SetGlowStyle(CardGlowManager::GlowColorOption::Gold,
                                     CardGlowManager::GlowAnimationOption::Slow, item.Selected() ? 1 : 0.6F);
    // A selected card always glows. Cards in the deck glow, more weakly, only in the view of owned
    // cards.
    shown->SetGlowing(item.Selected() || (isInDeck && _choice.Own == CardChoice::FilterOwnOption::Owned));
    shown->CardGlowStatic->Host().SetActive(!isInDeck);
    const engine::ColorBlock& colors = CardConfig::Instance->ButtonColors;
    shown->Button->SetColors(isInDeck ? colors : Dimmed(colors));

    engine::Object& number = shown->NumberDeck->Host();
    number.Transform().SetLocalPosition(shown->NumberDeckPositionDeck->Transform().LocalPosition());
    // A selected card carries the button panel, which has its own counter.
    number.SetActive(isInDeck && !item.Selected());
    // Reads the state set just before, so the shadow has to come after the number.
    shown->NumberDeckShadow->SetActive(number.IsActive());
    shown->NumberDeck->SetText("x " + std::to_string(copies));
    // Gray means that no further copy can be expected: at 4 copies, or when all of card.Number are
    // in the deck. With a Number of 2, 2 copies are gray; with 6, 3 copies are still white and 4
    // are gray.
    shown->NumberDeck->SetColor(copies > 3 || copies >= card.Number ? NumberColorFull : NumberColor);
    shown->UpdateCardNumber(true, true);
    // Plus and star never show together: a new card has the star even if it could be added.
    shown->PlusImage->Host().SetActive(!card.MarkAsNew() && CurrentDeck->CanAddCard(card));
    shown->StarImage->Host().SetActive(card.MarkAsNew());
}
