/*
 * Fills one scrolling list with cards of a single kind and lets the player open a card or use a
 * potion. The kind is held as a main type and a subtype: ShowCards stores both, then rebuilds the
 * buttons, the list and the filter from them. The list calls back into UpdateCardInfo to dress an
 * item and into ClickCard on a click. Heroes take a path of their own, with cards built from the
 * campaign's heroes.
 */
#include "screens/collection/PanelInventory.h"

#include "cards/filter/ScrollListFilter.h"
#include "cards/hookins/HookIn.h"
#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "foundation/look/CardConfig.h"
#include "foundation/sound/SoundConfig.h"
#include "gui/lists/ScrollInfinite.h"
#include "screens/shared/ModalCardDisplay.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/GlobalCard.h"
#include "state/cards/HeroCard.h"
#include "state/cards/ServerHero.h"
#include "state/hub/GameManager.h"

#include <algorithm>

AUTHORED(PanelInventory, GUIScreen, CardList, ButtonAbility, ButtonConsumable, ButtonCraft, ButtonEquipment,
         ButtonHero, ButtonQuest, ButtonWar, PanelButtonsConsumable, ButtonConsumableMisc,
         ButtonConsumablePotion, PanelButtonsWar, ButtonWarLevel, ButtonWarBanner, ButtonWarAlly,
         ButtonWarLandmark, ShowCardsAbility, ShowCardsConsumable, ShowCardsConsumableMisc,
         ShowCardsConsumablePotions, ShowCardsEquipment, ShowCardsHero, ShowCardsCraft, ShowCardsQuest,
         ShowCardsWar, ShowCardsWarLevel, ShowCardsWarBanner, ShowCardsWarAlly, ShowCardsWarLandmark,
         InjuriesHookInTemplate);

using Quillvane::GameManager;

engine::Ref<PanelInventory> PanelInventory::Instance;

namespace {

constexpr const char* FilterWithClasses = "ClassFilter";

bool IsMisc(const ServerCard& card) {
    return card.MainType == CardMainType::Consumable && card.SubType == CardSubType::Misc;
}

// Counts only copies in hand. If an effect is running but its last copy is used, this is false, so
// the first show goes to the abilities although the Misc list would still hold that effect.
bool OwnsMisc() {
    return std::ranges::any_of(GameManager::Campaign()->Cards, [](const auto& owned) {
        return owned.second->Number > 0 && IsMisc(*owned.second);
    });
}

// The main type decides how far the subtype matters. Equipment ignores it. Consumables are split
// in two, so asking for Heal brings the ones that aren't Misc, whatever their subtype. Other kinds
// need an exact match.
bool Belongs(const ServerCard& card, CardMainType mainType, CardSubType subType) {
    if (card.Number < 1 || card.MainType != mainType) return false;
    if (mainType == CardMainType::Equipment) return true;
    if (mainType == CardMainType::Consumable) return IsMisc(card) == (subType == CardSubType::Misc);
    return card.SubType == subType;
}

// Effects that are still running are listed, even if the player has no more copies of their card.
void AddRunningEffects(PanelInventory::CardPointers& cards) {
    for (const auto& [id, effect] : GameManager::Campaign()->GlobalCards) {
        // Compared by CardID, since the effect and the owned card are different objects. Without
        // this, an effect whose card still has copies would be listed twice.
        const auto isThis = [card = effect->CardID](const auto& owned) { return owned->CardID == card; };
        if (!IsMisc(*effect) || !effect->Deadline || !effect->Deadline->IsRunning() ||
            std::ranges::any_of(cards, isThis))
            continue;
        cards.push_back(std::make_shared<ServerCard>(*effect, false));
    }
}

}  // namespace

void PanelInventory::OnAwake() {
    if (!engine::BecomeInstance(*this)) return;
    CardList->RefreshItemHandler = [this](ListItem& item) { UpdateCardInfo(item); };
    CardList->ClickItemHandler = [this](ListItem& item) { ClickCard(item); };
    CardList->AdjustItemPre = {&GUICard::Adjust_LongList, [](ListItem& item, int, int) {
                                   if (auto* card = dynamic_cast<GUICard*>(&item))
                                       card->ShowUpgradedIfAny = true;
                               }};
}

// The kind is NA only before the first ShowCards. Later shows repeat the last kind with the same
// main type, so SetFilter doesn't clear the player's choice.
void PanelInventory::OnShow(bool) {
    if (_currentMainType != CardMainType::NA)
        ShowCards(_currentMainType, _currentSubType);
    else if (OwnsMisc())
        ShowCardsConsumableMisc();
    else
        ShowCardsAbility();
}

// A box may have used up a card, or given it back after a refusal.
void PanelInventory::AllModalClosed() { CardList->RefreshItems(); }

// ---- kinds ------------------------------------------------------------------------------------------------

void PanelInventory::ShowCardsConsumable() {
    OwnsMisc() ? ShowCardsConsumableMisc() : ShowCardsConsumablePotions();
}

void PanelInventory::ShowCards(CardMainType mainType, CardSubType subType) {
    // Compared before the field is overwritten; both fields must be set before the calls below,
    // which read them. Going from War levels to War banners changes only the subtype, so isOther
    // is false. Going from abilities to equipment makes it true, and the filter choice is cleared.
    const bool isOther = mainType != _currentMainType;
    _currentMainType = mainType;
    _currentSubType = subType;
    RefreshButtons();
    const CardPointers cards = MakeList();
    if (mainType == CardMainType::Resource && subType == CardSubType::Craft)
        engine::LogInfo("SHOW CRAFT " + std::to_string(cards.size()));
    SetFilter(cards, isOther);
    CardList->SetList(MakeListObjects(cards));
}

void PanelInventory::RefreshButtons() {
    const auto marks = [](const Part& button, bool chosen) { button->Find("Glow")->SetActive(chosen); };
    const auto isMain = [this](CardMainType type) { return _currentMainType == type; };
    const auto isSub = [this](CardSubType type) { return _currentSubType == type; };
    marks(ButtonAbility, isMain(CardMainType::Ability) && isSub(CardSubType::Ability));
    marks(ButtonConsumable, isMain(CardMainType::Consumable));
    marks(ButtonCraft, isMain(CardMainType::Resource) && isSub(CardSubType::Craft));
    marks(ButtonEquipment, isMain(CardMainType::Equipment));
    marks(ButtonHero, isMain(CardMainType::Hero));
    marks(ButtonQuest, isMain(CardMainType::Resource) && isSub(CardSubType::Quest));
    marks(ButtonWar, isMain(CardMainType::War));
    marks(ButtonConsumableMisc, isSub(CardSubType::Misc));
    // Heal stands for the consumables that aren't Misc, so this tests for "not Misc". That also
    // holds for other main types, but then PanelButtonsConsumable is switched off.
    marks(ButtonConsumablePotion, !isSub(CardSubType::Misc));
    marks(ButtonWarLevel, isSub(CardSubType::Level));
    marks(ButtonWarBanner, isSub(CardSubType::Banner));
    marks(ButtonWarAlly, isSub(CardSubType::Ally));
    marks(ButtonWarLandmark, isSub(CardSubType::Landmark));
    PanelButtonsConsumable->SetActive(isMain(CardMainType::Consumable));
    PanelButtonsWar->SetActive(isMain(CardMainType::War));
}

PanelInventory::CardPointers PanelInventory::MakeList() const {
    if (_currentMainType == CardMainType::Hero) return MakeHeroCards();
    CardPointers cards;
    for (const auto& [id, card] : GameManager::Campaign()->Cards)
        if (Belongs(*card, _currentMainType, _currentSubType)) cards.push_back(card);
    if (_currentMainType == CardMainType::Consumable) AddRunningEffects(cards);
    return cards;
}

PanelInventory::CardPointers PanelInventory::MakeHeroCards() {
    CardPointers cards;
    for (const auto& [id, hero] : GameManager::Campaign()->Heroes) {
        // A new object on each call. Code that compares card addresses, such as HookInOf,
        // therefore takes the same hero in a rebuilt list for a different one.
        const auto card = std::make_shared<HeroCard>(hero);
        card->ShowAsLevel = HeroCard::ShowAs::Actual;
        card->ShowBarXP = card->ShowBarRenown = true;
        cards.push_back(card);
    }
    return cards;
}

void PanelInventory::SetFilter(const CardPointers& cards, bool isNew) {
    auto& filter = *CardList->Host().Get<ScrollListFilter>();
    const bool isHero = _currentMainType == CardMainType::Hero;
    if (isHero || _currentMainType == CardMainType::Ability || _currentMainType == CardMainType::Equipment) {
        filter.SetFilter(FilterWithClasses);
        if (isNew) filter.ClearChoice();  // the player's filter was meant for the other kind
        filter.ShowFilter(!isHero, true);
        ScrollListFilter::ClassNumbers numbers;
        for (const CardPointer& card : cards) ++numbers[card->Class];
        // Heroes get a total as well. With 2 heroes of one class and 1 of another, the entries are
        // 2, 1 and, under All, 3.
        if (isHero) numbers[HeroClass::All] = static_cast<int>(cards.size());
        return filter.SetClassNumbers(numbers);
    }
    // Shows cards of every class: a resource may belong to a class.
    filter.Reset();
    filter.RequireClassFilter(false);
    filter.SetFilterByClass(HeroClass::None);
    filter.SetSort(ScrollListFilter::SortOption::Alpha);
    filter.ShowFilter(false);
}

// ---- cards ------------------------------------------------------------------------------------------------

void PanelInventory::UpdateCardInfo(ListItem& item) {
    auto* shown = dynamic_cast<GUICard*>(&item);
    if (!shown || !shown->Card) return;
    const ServerCard& card = *shown->Card;
    // A HeroCard is a ServerCard too, so this test comes first: heroes must not reach the shading
    // and the button state below.
    if (dynamic_cast<const HeroCard*>(&card)) {
        MarkInjuries(item);
        return shown->UpdateCardNumber(false, false);
    }
    shown->UpdateCardNumber(true, true);
    const CardConfig& look = *CardConfig::Instance;
    const bool isConsumable = card.MainType == CardMainType::Consumable;
    const bool isRunning = isConsumable && GameManager::Campaign()->GetGlobalCard(card.CardID);
    const bool isUsedUp = isConsumable && card.Number < 1;
    // A running effect outranks a used-up card: with 0 copies and the effect running, the item
    // gets ShadeDarkLightColor. White is set explicitly, so that a widget shaded at an earlier
    // refresh loses its shade once its card can be used.
    shown->SetShadeColor(isRunning  ? look.ShadeDarkLightColor
                         : isUsedUp ? look.ShadeDarkColor
                                    : engine::Color::White());
    shown->ButtonEnabled(!isRunning && !isUsedUp);
}

void PanelInventory::MarkInjuries(ListItem& item) const {
    if (auto* shown = dynamic_cast<GUICard*>(&item)) HookIn::AddToCard(*InjuriesHookInTemplate, *shown);
}

void PanelInventory::ClickCard(ListItem& item) {
    auto* shown = dynamic_cast<GUICard*>(&item);
    if (!shown || !shown->Card) return;
    SoundConfig::Play(&SoundConfig::CardClick);
    if (dynamic_cast<const HeroCard*>(shown->Card.get())) return shown->ClickInfo();
    ModalCardDisplay& display = *ModalCardDisplay::Instance;
    display.Show(shown->Card);
    // Only Misc consumables get the button; the other cards can just be looked at. The number of
    // copies isn't tested here, because ConsumeConsumable does that when the button is used.
    if (IsMisc(*shown->Card))
        display.ShowConsumeButton([this](const CardPointer& card) { ConsumeConsumable(card); });
}
