// The cards on offer: what the player can make, take apart or upgrade, and what is left of each.
#include "cards/filter/ScrollListFilter.h"
#include "cards/widget/GUICard.h"
#include "engine/ui/Control.h"
#include "engine/ui/ScrollView.h"
#include "foundation/look/CardConfig.h"
#include "foundation/text/Util.h"
#include "gui/boxes/MessageBox.h"
#include "gui/buttons/GUIButton.h"
#include "gui/lists/ScrollInfinite.h"
#include "screens/collection/CraftingJob.h"
#include "screens/collection/PanelCrafting.h"
#include "state/campaign/ServerCampaign.h"
#include "state/campaign/ServerDeck.h"
#include "state/cards/ServerCard.h"
#include "state/crafting/ServerCrafting.h"
#include "state/crafting/ServerRecipes.h"
#include "state/hub/GameManager.h"

#include <algorithm>
#include <cctype>

using Quillvane::GameManager;

namespace {

// The group that CardsToCraft searches by main type when the category is not a group itself.
constexpr const char* EveryCategory = "global";

// Copies that are not upgraded: 5 copies with 2 upgraded give 3.
int32_t PlainCopies(const ServerCard& card) { return card.Number - card.NumberUpgraded; }

// Why a piece of gear can't be taken apart: a hero wears it. Else empty.
std::string WhoWears(const ServerCard& card) {
    // Only gear with all its copies in use can have a reason; one copy left over is enough to take
    // it apart.
    if (card.MainType != CardMainType::Equipment || card.UsedInDecks < card.Number) return {};
    // Looks for one deck that holds every copy, to name it in the message. If no single deck does,
    // the result is empty, and UpdateCardInfo then makes the card untappable when no copy is free.
    for (const auto& [id, deck] : GameManager::Campaign()->Decks)
        if (deck->GetCardNumber(card.CardID) >= card.Number)
            return "A hero in your party \"" + Util::Foreign(deck->GetPrintName()) +
                   "\" wears this. Unequip it there first.";
    return {};
}

void SayWhyNot(const std::string& reason) { MessageBox::Instance->Show("Crafting Problem", reason, true); }

// Gives the form in which categories are written, such as "equipment" for CardMainType::Equipment.
// The letters pass as unsigned char because std::tolower is undefined for negative values.
std::string NameOf(CardMainType type) {
    std::string name = engine::EnumName(type);
    std::ranges::transform(name, name.begin(), [](unsigned char letter) { return std::tolower(letter); });
    return name;
}

const char* TagOf(PanelCrafting::JobType type) {
    using enum PanelCrafting::JobType;
    // Any mode other than the first two gives "upgrade", so UpdateCardList handles None before it
    // asks for a tag.
    return type == Craft ? "craft" : type == Dismantle ? "dismantle" : "upgrade";
}

}  // namespace

ScrollListFilter& PanelCrafting::Filter() const {
    // The cast to a reference throws std::bad_cast if the list has another kind of filter, so the
    // layout must give CardList a ScrollListFilter.
    return dynamic_cast<ScrollListFilter&>(*CardList->Filter());
}

// ---- the cards for each mode ------------------------------------------------------------------------------

PanelCrafting::CardPointers PanelCrafting::OwnedCards(
    const std::function<bool(const ServerCard&)>& wanted) const {
    CardPointers cards;
    for (const auto& [id, card] : GameManager::Campaign()->Cards)
        if (wanted(*card)) cards.push_back(card);
    return cards;
}

// The cards that can be made: of a group of recipes, or of a main type.
PanelCrafting::CardPointers PanelCrafting::CardsToCraft(const std::string& category) const {
    // A group with the category's name comes first. Otherwise the category is taken as a main
    // type: if there is no group "ability", the cards of "global" whose type name is "ability" are
    // copied. If neither is found, the list is empty.
    const auto& groups = GameManager::Recipes()->CraftingCards;
    CardPointers cards;
    if (const auto group = groups.find(category); group != groups.end())
        cards.assign(group->second.begin(), group->second.end());
    else if (const auto all = groups.find(EveryCategory); all != groups.end())
        std::ranges::copy_if(all->second, std::back_inserter(cards),
                             [&](const auto& card) { return NameOf(card->MainType) == category; });
    return cards;
}

PanelCrafting::CardPointers PanelCrafting::CardsToDismantle(const std::string& category) const {
    return OwnedCards([&](const ServerCard& card) {
        // Only plain copies count, so a card with 3 copies, all upgraded, is left out. Decks are
        // not looked at here: worn gear stays in the list, and UpdateCardInfo shades it.
        return NameOf(card.MainType) == category && PlainCopies(card) > 0 && !card.HasMod("nodestr");
    });
}

PanelCrafting::CardPointers PanelCrafting::CardsToUpgrade() const {
    return OwnedCards([](const ServerCard& card) {
        // A card with too few free copies is still listed, so that the player sees it;
        // UpdateCardInfo shades it red.
        return card.Type == ServerCard::CardType::Ability && card.Number >= 1 &&
               ServerCrafting::HasUpgrade(card) && GameManager::Crafting()->UpgradesLeft(card) > 0;
    });
}

// ---- buttons ----------------------------------------------------------------------------------------------

void PanelCrafting::ClickCraftType_Upgrade() {
    OfferCards({.Cards = CardsToUpgrade(), .Filter = Classes::OfCards});
}

void PanelCrafting::ClickCraftSubType_Ability() {
    if (_currentType == JobType::Craft) return OfferCards({.Cards = CardsToCraft("ability")});
    if (_currentType != JobType::Dismantle) return OfferNothing();
    OfferCards({.Cards = CardsToDismantle("ability"), .Filter = Classes::OfCards});
    // Comes after OfferCards, which hides this button at its start.
    OfferSpares(true);
}

// Shows the button that selects all spare cards if `offer` is true and a spare card is left.
void PanelCrafting::OfferSpares(bool offer) {
    // The wish is kept apart from what is shown, so RefreshCards and ClickCard can count again
    // later without knowing the mode.
    _offersSpares = offer;
    const auto isLeft = [](const ServerCard& card) { return GameManager::Crafting()->SpareCopies(card) > 0; };
    ButtonDismantleSelectAuto->SetActive(offer && !OwnedCards(isLeft).empty());
}

void PanelCrafting::RefreshCards() {
    CardList->RefreshItems();
    OfferSpares(_offersSpares);
    for (const auto& job : CraftingJobs) job->RefreshChoice();
}

// Potions are the only choice that lets several copies be made at once. The flag is set before
// OfferCards, whose last step tells the places that the choice has changed.
void PanelCrafting::ClickCraftSubType_Potion() {
    if (_currentType != JobType::Craft) return OfferNothing();
    CanCraftMultipleType = true;
    OfferCards({.Cards = CardsToCraft("consumable"), .Filter = Classes::None, .Sort = Order::Rarity});
}

// Gear to be made is sorted by rarity, while gear to be dismantled keeps the player's own order.
void PanelCrafting::ClickCraftSubType_Gear() {
    if (_currentType == JobType::Craft)
        OfferCards({.Cards = CardsToCraft("equipment"), .Sort = Order::Rarity});
    else if (_currentType == JobType::Dismantle)
        OfferCards({.Cards = CardsToDismantle("equipment"), .Filter = Classes::OfCards});
    else
        OfferNothing();
}

void PanelCrafting::ClickCraftSubType_Misc(const std::string& category) {
    // The category must be a real group of recipes here, so CardsToCraft never falls back to main
    // types for it.
    if (_currentType != JobType::Craft || !GameManager::Recipes()->CraftingCards.contains(category))
        return OfferNothing();
    CardPointers cards = CardsToCraft(category);
    // Only this copy of the list is thinned out; the group in the recipes stays whole.
    std::erase_if(cards, [](const auto& card) { return card->MainType != CardMainType::Equipment; });
    OfferCards({.Cards = std::move(cards), .Filter = Classes::None, .Sort = Order::Alpha});
}

// For a mode and a type that don't go together. The card list is not opened, but the places still
// learn that the choice has changed.
void PanelCrafting::OfferNothing() {
    OfferSpares(false);
    CraftTypeChanged();
}

// Opens the list for one choice. The tag and the filter are set before SetCards, so the cards come
// into a list that is already set up. The places are told last.
void PanelCrafting::OfferCards(const Offer& offer) {
    OfferSpares(false);
    ScreenCardList->Show();
    LabelMessage->SetText(_currentType == JobType::Craft       ? "Choose a card to make"
                          : _currentType == JobType::Dismantle ? "Choose cards to dismantle"
                                                               : "Choose a card to upgrade");
    LabelMessage->Host().SetActive(true);
    ScrollListFilter& filter = Filter();
    CardList->SetTag({TagOf(_currentType)});  // "upgrade" puts cards that can be upgraded first
    filter.RequireClassFilter(offer.Filter != Classes::None);
    // The sort and the class of this offer are set after the reset, so nothing from the last offer
    // mixes with them.
    filter.Reset();
    if (offer.Sort) filter.SetSort(*offer.Sort);
    if (offer.Filter != Classes::None) filter.SetFilterByClass(HeroClass::Archer);
    filter.ShowFilter(offer.Filter != Classes::None);
    // The class buttons follow the cards on offer only where those are the player's own; recipes
    // keep the full set.
    if (offer.Filter == Classes::OfCards) filter.RefreshClassButtons(offer.Cards);
    RefreshCardCounts();
    SetCards(offer.Cards);
    CraftTypeChanged();
}

void PanelCrafting::SetCards(const CardPointers& cards) {
    CardList->SetList(MakeListObjects(cards));
    // The old position may lie beyond the end of a shorter list, so each new list starts at its
    // beginning.
    CardList->ScrollRect()->SetHorizontal(0);
}

// Builds the list again from the stored mode and category. Unlike OfferCards it doesn't open the
// screen or touch the filter, so the player's class and sort stay. Without a mode the list is
// emptied.
void PanelCrafting::UpdateCardList() {
    engine::LogInfo("UPDATECARDLIST");
    CardList->ClearTags();
    if (_currentType == JobType::None) return SetCards({});
    CardList->SetTag({TagOf(_currentType)});
    RefreshCardCounts();
    SetCards(_currentType == JobType::Craft       ? CardsToCraft(_currentCreateType)
             : _currentType == JobType::Dismantle ? CardsToDismantle(_currentCreateType)
                                                  : CardsToUpgrade());
}

// Shows how many cards of each class can be upgraded.
void PanelCrafting::RefreshCardCounts() {
    if (_currentType != JobType::Upgrade) return;
    CardPointers cards = CardsToUpgrade();
    // Stricter than the list itself: a card with fewer free copies than an upgrade takes is listed
    // but not counted.
    std::erase_if(cards, [](const auto& card) {
        return GameManager::Crafting()->FreeCopies(*card) < CraftingJob::CopiesToUpgrade;
    });
    Filter().SetClassNumbersFromList(cards);
}

// ---- one card ---------------------------------------------------------------------------------------------

void PanelCrafting::ClickCard(ListItem& item) {
    const auto* shown = dynamic_cast<GUICard*>(&item);
    // Worn gear is explained before a place is looked for, so such a tap neither moves the row nor
    // changes CurrentJob.
    if (shown && shown->Card && _currentType == JobType::Dismantle)
        if (const std::string reason = WhoWears(*shown->Card); !reason.empty()) return SayWhyNot(reason);
    if (!SwitchToFirstEmptyJob()) return;
    // The place has to know the mode before it receives the card.
    CurrentJob->SetCraftType(_currentType);
    CurrentJob->ClickListCard(item);
    item.Refresh();
    // The tap may have taken the last spare copy, so the button's state is worked out again.
    OfferSpares(_offersSpares);
}

void PanelCrafting::UpdateCardInfo(ListItem& item) {
    auto* shown = dynamic_cast<GUICard*>(&item);
    if (!shown || !shown->Card) return;
    const ServerCard& card = *shown->Card;
    shown->UpdateCardNumber(true, true, &card);
    // Shade and tap are set anew on every call, so nothing is left over from an earlier mode or
    // count.
    engine::Color shade = engine::Color::White();
    bool canBeTapped = true;
    if (_currentType != JobType::Craft) {
        const int32_t spare = GameManager::Crafting()->FreeCopies(card);
        // For a ring whose only copy is worn, `spare` is 0: it turns dark but can still be tapped
        // for the reason. With no copy free and no wearer to name, it can't be tapped at all.
        if (_currentType == JobType::Dismantle && spare < 1) {
            shade = CardConfig::Instance->ShadeDarkColor;
            canBeTapped = !WhoWears(card).empty();  // a tap tells who wears it
        }
        // Red only warns. The card can still be tapped, and the place can show what it lacks.
        if (_currentType == JobType::Upgrade &&
            (spare < CraftingJob::CopiesToUpgrade || GameManager::Crafting()->UpgradesLeft(card) < 1))
            shade = CardConfig::Instance->ShadeRedColor;
    }
    shown->SetShadeColor(shade);
    shown->Button->SetInteractable(canBeTapped);
}
