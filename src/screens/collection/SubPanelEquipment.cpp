/*
 * Fills the weapon and item places of a deck's heroes and lets the player change them. Show sets
 * the deck and, through HideEquipmentCardList, redraws all places. A tap on a place runs
 * ClickEquipmentSlot, which stores the place in CurrentHeroSlot and CurrentEquipmentSlot and lists
 * what fits; the list then calls UpdateCardInfo for its rows and ClickEquipmentCard for a tap.
 * That writes to the deck and goes back to the places with both fields at -1. Show has to come
 * first, since the other steps read the deck without checking it.
 */
#include "screens/collection/SubPanelEquipment.h"

#include "cards/widget/CardGlowManager.h"
#include "cards/widget/GUICard.h"
#include "cards/widget/GUICardAnimator.h"
#include "engine/authored/Registry.h"
#include "engine/core/Part.h"
#include "engine/core/Prototype.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "foundation/sound/AudioUtil.h"
#include "foundation/sound/SoundConfig.h"
#include "foundation/text/Util.h"
#include "gui/elements/FilterRangeInt.h"
#include "screens/collection/PanelDeckManagerEdit.h"
#include "state/campaign/ServerCampaign.h"
#include "state/campaign/ServerDeck.h"
#include "state/cards/ServerCard.h"
#include "state/cards/ServerHero.h"
#include "state/hub/GameManager.h"

#include <algorithm>

AUTHORED(SubPanelEquipment, GUIElement, PanelEquipmentSlots, CardList, CardListMessage, BackButton,
         SlotCardTemplate, AnchorPoints, SlotWarnings, WearerTemplate, ClickSlotSound, GearFilterRarity,
         CancelEquipmentSelection);

using Quillvane::GameManager;

namespace {

constexpr float SlotCardWidth = 350, SlotFloatSpeed = 0.1F, SlotSoundVolume = 0.3F;
constexpr float PlaceEffectWidth = 500;  // on a card of this width, the effect has scale 1
constexpr int32_t Epic = 3;              // the rarity filter shows if it is set, or if the list has a card
                                         // of this rarity or above

size_t Place(int heroSlot, int equipmentSlot) {
    // Puts the two places of a hero side by side: the item (1) of the second hero (1) is at 1 * 2
    // + 1 = 3.
    return static_cast<size_t>(heroSlot * ServerDeck::EquipmentPlaces + equipmentSlot);
}

std::shared_ptr<ServerCard> MakeEmptyCard(const std::string& name, const std::string& text, int32_t number) {
    auto card = std::make_shared<ServerCard>(ServerCard::CardType::EquipmentEmpty);
    card->Name = name;
    card->Text = "<size=+25>" + text + "</size>";
    card->Number = number;
    return card;
}

bool FitsPlace(const ServerCard& card, int equipmentSlot) {
    using enum ServerCard::CardType;
    return equipmentSlot == 0 ? card.Type == EquipmentWeapon
                              : card.Type == EquipmentArmor || card.Type == EquipmentOther;
}

// How many different pieces the player has for this class, with those for all classes.
int32_t OwnedGear(HeroClass hero, int equipmentSlot) {
    const ServerCampaign& campaign = *GameManager::Campaign();
    const auto& counts =
        equipmentSlot == 0 ? campaign.CardWeaponCountByClass : campaign.CardArmorCountByClass;
    return counts.Get(hero) + counts.Get(HeroClass::All);
}

}  // namespace

void SubPanelEquipment::DoStart() {
    CardListMessage->Host().Parent()->SetActive(false);
    // In these pairs index 0 is the weapon and 1 the item, like the equipment slot that later
    // picks from them. They must exist before the first Show, which puts _gearCards on the new
    // slot cards.
    _gearCards = {MakeEmptyCard("Weapon", "Equip\nWeapon", 1), MakeEmptyCard("Armor", "Equip\nItem", 1)};
    _noGearCards = {MakeEmptyCard("Weapon", "No Weapons\nOwned", 0),
                    MakeEmptyCard("Armor", "No Items\nOwned", 0)};
    _wornGearCards = {MakeEmptyCard("Weapon", "All Weapons\nWorn", 0),
                      MakeEmptyCard("Armor", "All Items\nWorn", 0)};
    _unequipCard = MakeEmptyCard("Unequip", "Unequip\nItem", 0);
    CardList->RefreshItemHandler = [this](ListItem& item) { UpdateCardInfo(item); };
    CardList->AdjustItemFunction = &GUICard::Adjust_LongList;
    CardList->ClickItemHandler = [this](ListItem& item) { ClickEquipmentCard(item); };
    GearFilterRarity->OnFilterChanged.Add(this, [this] { RefreshCurrentCardList(); });
}

// ---- the slots --------------------------------------------------------------------------------------------

void SubPanelEquipment::Show(std::shared_ptr<ServerDeck> deck) {
    // Made once and kept for later decks: their click handlers hold the hero's number, not the
    // deck or the hero.
    if (!_guiCards[0]) MakeSlotCards();
    _currentDeck = std::move(deck);
    for (int hero = 0; hero < ServerDeck::HeroSlots; ++hero)
        AnchorPoints[Place(hero, 0)]->Parent()->SetActive(_currentDeck->IsSlotVisible(hero));
    Host().SetActive(true);
    // Comes after the deck is set, because it redraws the slots from it and drops a selection left
    // from the deck before.
    HideEquipmentCardList();
}

void SubPanelEquipment::MakeSlotCards() {
    for (int hero = 0; hero < ServerDeck::HeroSlots; ++hero)
        for (int place = 0; place < ServerDeck::EquipmentPlaces; ++place) {
            GUICard* card = GUICard::InstantiateCardOnObject(
                *SlotCardTemplate, *AnchorPoints[Place(hero, place)], SlotCardWidth);
            card->Host().MoveToFirst();
            card->Host().SetName("Item");
            card->CardAnimator->Init();
            card->CardAnimator->AdjustFloatSpeed(SlotFloatSpeed);
            // The place goes in as the card's index, since ClickEquipmentSlot reads it back from
            // ItemIndex; the hero's number isn't part of the card, so the handler captures it.
            card->Init(nullptr, _gearCards[static_cast<size_t>(place)], place, ServerDeck::EquipmentPlaces,
                       {}, [this, hero](ListItem& item) { ClickEquipmentSlot(hero, item); }, {});
            _guiCards[Place(hero, place)] = card;
        }
}

void SubPanelEquipment::UpdateEquipmentSlot(int heroSlot, int equipmentSlot) {
    GUICard& shown = *_guiCards[Place(heroSlot, equipmentSlot)];
    engine::Object& warning = *SlotWarnings[Place(heroSlot, equipmentSlot)];
    const auto hero = _currentDeck->Heroes.Get(heroSlot);
    // Cleared before the early return, or an empty hero slot would keep the warning of the hero
    // who was there.
    warning.SetActive(false);
    shown.Host().SetActive(hero != nullptr);
    if (!hero) return;

    const auto worn =
        GameManager::Campaign()->GetCard(_currentDeck->GetHeroEquipmentID(heroSlot, equipmentSlot), false);
    const bool isNew = _currentDeck->HasNewEquipment(heroSlot, equipmentSlot);
    const auto kind = static_cast<size_t>(equipmentSlot);
    if (!worn) {
        const bool hasGear = OwnedGear(hero->Class, equipmentSlot) > 0;
        const bool hasFreeGear = _currentDeck->HasAvailableEquipment(heroSlot, equipmentSlot);
        // Example: the one weapon for this class is worn by another hero. Then hasGear is true and
        // hasFreeGear false, which gives the "All Weapons Worn" card; with neither owned nor free
        // gear it is the "No Weapons Owned" one.
        const auto& empty = hasFreeGear ? _gearCards : hasGear ? _wornGearCards : _noGearCards;
        shown.SetDisplayObject(empty[kind], equipmentSlot, ServerDeck::EquipmentPlaces);
        using Glow = CardGlowManager;
        shown.GlowManager->SetGlowStyle(Glow::GlowColorOption::Yellow, Glow::GlowAnimationOption::Slow, 0.6F);
        shown.SetGlowing(hasFreeGear);
        // Star and warning exclude each other: new gear shows the star below, free gear that isn't
        // new shows the warning.
        warning.SetActive(!isNew && hasFreeGear);
    } else if (shown.Card != worn) {
        // Skipped if the card is already there, so a redraw of all places leaves unchanged ones
        // alone.
        shown.SetDisplayObject(worn, equipmentSlot, ServerDeck::EquipmentPlaces);
        shown.SetGlowing(false);
        AnchorPoints[Place(heroSlot, equipmentSlot)]->MoveToLast();
    }
    shown.StarImage->Host().SetActive(isNew);
}

GUICard* SubPanelEquipment::GetHeroSlot(int heroSlot, int equipmentSlot) const {
    return _guiCards.at(Place(heroSlot, equipmentSlot)).Get();
}

void SubPanelEquipment::ClickEquipmentSlot(int heroSlot, ListItem& item) {
    if (auto* card = dynamic_cast<GUICard*>(&item)) {
        _currentSlotCard = card;
        // Set before the list is filled: UpdateCardInfo needs both numbers to tell this hero's
        // gear from that of the others.
        CurrentHeroSlot = heroSlot;
        CurrentEquipmentSlot = card->ItemIndex;
        const CardPointers cards = GenerateCardListForSlot(heroSlot, CurrentEquipmentSlot);
        // The cards have already passed the filter. With the filter set to rarities below 3, none
        // of them reaches Epic, and without IsChanged the control would vanish and couldn't be set
        // back.
        GearFilterRarity->Host().SetActive(
            GearFilterRarity->IsChanged() ||
            std::ranges::any_of(cards, [](const CardPointer& gear) { return gear->Rarity >= Epic; }));
        AudioUtil::PlayClip2D(ClickSlotSound, SlotSoundVolume);
        PanelEquipmentSlots->SetActive(false);
        CardList->Host().Parent()->SetActive(true);
        ShowCards(cards);
        BackButton->Host().SetActive(true);
    }
    SelectionChanged.Raise();
}

// ---- the list of what fits --------------------------------------------------------------------------------

void SubPanelEquipment::ShowCards(const CardPointers& cards) {
    CardList->SetList(MakeListObjects(cards));
    // The unequip card counts too: while the place is filled, the list has at least that card and
    // no message shows, even if no gear passes the filter.
    CardListMessage->Host().Parent()->SetActive(cards.empty());
    if (cards.empty()) CardListMessage->SetText("No cards available");
}

SubPanelEquipment::CardPointers SubPanelEquipment::GenerateCardListForSlot(int heroSlot,
                                                                           int equipmentSlot) const {
    const auto hero = _currentDeck->Heroes.Get(heroSlot);
    if (!hero) return {};
    const int32_t least = GearFilterRarity->ValueMin(), most = GearFilterRarity->ValueMax();
    engine::LogInfo("GEAR FILTER " + std::to_string(least) + " - " + std::to_string(most));
    CardPointers cards;
    for (const auto& [id, card] : GameManager::Campaign()->Cards)
        if (card->Number > 0 && FitsPlace(*card, equipmentSlot) &&
            (card->Class == hero->Class || card->Class == HeroClass::All) && card->Rarity >= least &&
            card->Rarity <= most)
            cards.push_back(card);
    for (const CardPointer& card : cards) card->SetMarkAsNew(_currentDeck->IsNews(*card));
    std::ranges::stable_sort(cards, [](const CardPointer& a, const CardPointer& b) {
        return CardChoice::SortByAlpha(*a, *b) < 0;
    });
    // Added after filtering and sorting, so it stays on top and no rarity range can remove it.
    if (_currentDeck->GetHeroEquipmentID(heroSlot, equipmentSlot) > 0)
        cards.insert(cards.begin(), _unequipCard);
    return cards;
}

void SubPanelEquipment::UpdateCardInfo(ListItem& item) {
    auto* shown = dynamic_cast<GUICard*>(&item);
    if (!shown || !shown->Card) return;
    const ServerCard& card = *shown->Card;
    if (card.Type == ServerCard::CardType::EquipmentEmpty) {
        ShowWearer(*shown, "");
        return item.SetEnabled(true);
    }
    // The hero being dressed isn't counted, so he can pick his own piece again. Example: of 2
    // copies, both other heroes wear one; free drops to 0, the row is disabled and names the later
    // of the two. With 3 copies it stays at 1: enabled, without a name.
    int32_t free = card.Number;
    std::string wearer;
    for (int slot = 0; slot < ServerDeck::HeroSlots; ++slot) {
        if (slot == CurrentHeroSlot ||
            _currentDeck->GetHeroEquipmentID(slot, CurrentEquipmentSlot) != card.CardID)
            continue;
        --free;
        if (const auto hero = _currentDeck->Heroes.Get(slot)) wearer = hero->Name;
    }
    ShowWearer(*shown, free > 0 ? "" : wearer);
    shown->UpdateCardNumber(true, true);
    shown->StarImage->Host().SetActive(card.MarkAsNew());
    item.SetEnabled(free > 0);
}

void SubPanelEquipment::ShowWearer(const GUICard& card, const std::string& name) const {
    engine::Object* note = card.PanelHookIn->Find(WearerTemplate->Name());
    if (!note && name.empty()) return;
    if (!note) note = &engine::Copy(*WearerTemplate, card.PanelHookIn.Get(), engine::Keep::Local);
    note->SetActive(!name.empty());
    engine::Part<engine::Label>(*note).SetText("Worn by\n" + Util::ToRichText(name, "15"));
}

void SubPanelEquipment::ClickEquipmentCard(ListItem& item) {
    const auto* chosen = dynamic_cast<GUICard*>(&item);
    if (!chosen || CurrentHeroSlot < 0) return;
    const int32_t id = chosen->Card->CardID;
    // Has to run before HideEquipmentCardList, which resets both slot numbers to -1 and redraws
    // the place from the deck.
    const bool changed = _currentDeck->SetHeroEquipmentID(CurrentHeroSlot, CurrentEquipmentSlot, id);
    SoundConfig::Play(&SoundConfig::ButtonClick);
    HideEquipmentCardList();
    if (changed) {
        // Taking gear off plays no effect. A card 350 wide gives a scale of 350 / 500 = 0.7.
        if (id > 0)
            _currentSlotCard->CardAnimator->PlayPlace(_currentSlotCard->Host().Rect()->Size().x /
                                                      PlaceEffectWidth);
        if (auto* editor = Host().GetAbove<PanelDeckManagerEdit>()) editor->RefreshStarsAndTutorials();
    }
    SelectionChanged.Raise();
}

void SubPanelEquipment::RefreshCurrentCardList() {
    // The filter can change while the list is closed; then there is no place to list gear for, and
    // the next ClickEquipmentSlot reads the new range anyway.
    if (CardList->Host().Parent()->IsActive() && CurrentHeroSlot >= 0)
        ShowCards(GenerateCardListForSlot(CurrentHeroSlot, CurrentEquipmentSlot));
}

void SubPanelEquipment::CancelEquipmentSelection() {
    if (CurrentHeroSlot >= 0 && CurrentEquipmentSlot >= 0) {
        engine::LogInfo("CANCEL");
        HideEquipmentCardList();
    }
    SelectionChanged.Raise();
}

void SubPanelEquipment::HideEquipmentCardList() {
    Hide();
    CurrentHeroSlot = CurrentEquipmentSlot = -1;
    CardList->Host().Parent()->SetActive(false);
    CardListMessage->Host().Parent()->SetActive(false);
    PanelEquipmentSlots->SetActive(true);
    // All places, since one choice can change what is left for the others: if two heroes can use
    // the same single weapon and one takes it, the other's place goes from "Equip Weapon" to "All
    // Weapons Worn".
    for (int hero = 0; hero < ServerDeck::HeroSlots; ++hero)
        for (int place = 0; place < ServerDeck::EquipmentPlaces; ++place) UpdateEquipmentSlot(hero, place);
    BackButton->Host().SetActive(false);
}

void SubPanelEquipment::Hide() { GearFilterRarity->Host().SetActive(false); }
