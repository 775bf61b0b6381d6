/*
 * Holds a deck's contents, reads them from JSON, edits them and writes them into a package.
 * HeroIDs, CardIDs and HeroEquipment are the contents; Heroes, Classes, CardCount and the rarity
 * and mythic figures are worked out from them with the campaign's records. UpdateDeckClasses has
 * to run before UpdateCount, because CardCount takes in only cards whose class is in Classes.
 * Edits to the cards recount at once, since the rule checks read these figures. _needRefresh marks
 * the badge counts as out of date, and Changed marks the deck as edited.
 */
#include "state/campaign/ServerDeck.h"

#include "engine/core/Log.h"
#include "foundation/text/Util.h"
#include "net/package/VanePackage.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/cards/ServerHero.h"
#include "state/codes/ServerConst.h"
#include "state/rules/ServerRules.h"
#include "state/upward/Records.h"

#include <algorithm>

namespace {

using ServerConst::Mythic, ServerConst::MythicAllowedPerClassInDeck;

// The result stays 0 if the text cannot be converted, and callers treat 0 as no hero or no card.
int32_t Number(std::string_view text) {
    int32_t number = 0;
    engine::Guard("a deck's number", [&] { number = Util::ToInt(text); });
    return number;
}

}  // namespace

ServerDeck::ServerDeck(int32_t deckID) : DeckID(deckID) { UpdateDeckClasses(); }

std::shared_ptr<ServerDeck> ServerDeck::Copy() const {
    auto copy = std::make_shared<ServerDeck>();
    copy->DeckID = DeckID;
    copy->Name = Name;
    copy->CopyHeroAndCardDataFrom(*this);
    // CopyHeroAndCardDataFrom has just marked the copy as edited, but a fresh copy has no edits of
    // its own.
    copy->Changed = false;
    return copy;
}

// ---- reading and counting ---------------------------------------------------------------------------------

void ServerDeck::UpdateFromJSON(const engine::Json& node, const JSONOptions&) {
    if (node.Has("ID")) DeckID = node["ID"].Int();
    Name = node["n"].TextOr("");
    Valid = node["v"].Int() == 1;
    const std::string heroes = node["hs"].TextOr("");
    const auto ids = Util::Split(heroes, '|');
    // Slots beyond the end of the list become empty, and surplus ids are ignored: "12|7" gives 12,
    // 7 and 0.
    for (size_t slot = 0; slot < HeroSlots; ++slot) HeroIDs[slot] = slot < ids.size() ? Number(ids[slot]) : 0;
    // A record with cards is complete. One without cards and equipment changes neither.
    if (node.Has("heq") || node.Has("cards")) HeroEquipment.Clear();
    int slot = 0;
    for (const engine::Json& worn : node["heq"].Elements())
        HeroEquipment.Set(slot++, {worn[0].Int(), worn[1].Int(), worn[2].Int()});
    if (node.Has("cards")) ReadCards(node["cards"].TextOr(""), ';');
    _needRefresh = true;
    // The classes come first: UpdateCount resets and fills only the entries that it finds in
    // Classes.
    UpdateDeckClasses();
    UpdateCount();
}

void ServerDeck::ReadCards(const std::string& text, char separator) {
    CardIDs.Clear();
    std::string pairs = text;
    // The pairs are split at semicolons below, so "101=2,102=1" with a comma as separator first
    // becomes "101=2;102=1".
    std::ranges::replace(pairs, separator, ';');
    Util::ProcessCSVPairs(pairs, [this](std::string_view card, std::string_view copies) {
        if (const int32_t id = Number(card); id > 0) CardIDs.Set(id, Number(copies));
    });
}

// Leaves every count in Classes at 0, so UpdateCount has to follow if the deck has cards. Two
// heroes of one class share one entry. Without a campaign only the entry for HeroClass::All
// remains.
void ServerDeck::UpdateDeckClasses() {
    Heroes.Clear();
    Classes.Clear();
    Classes.Set(HeroClass::All, 0);
    const ServerCampaign* campaign = Records::Campaign();
    for (int slot = 0; slot < HeroSlots && campaign; ++slot)
        if (const auto hero = campaign->GetServerHero(HeroIDs[static_cast<size_t>(slot)])) {
            Heroes.Set(slot, hero);
            Classes.Set(hero->Class, 0);
        }
}

std::shared_ptr<ServerCard> ServerDeck::OwnedCard(int32_t card) const {
    const ServerCampaign* campaign = Records::Campaign();
    return campaign ? campaign->GetCard(card, true) : nullptr;
}

// Counts from scratch, so it may run any number of times. The minimum starts at Mythic and the
// maximum at 0, and a deck without known cards keeps these values. Worn equipment is not counted,
// and a card that the campaign does not know stays in CardIDs but counts nowhere.
void ServerDeck::UpdateCount() {
    CardCount = 0;
    RarityMin = Mythic;
    RarityMax = 0;
    ClassRarityMin.Clear();
    ClassRarityMax.Clear();
    MythicCardsPerClass.Clear();
    for (auto& [hero, count] : Classes) {
        count = 0;
        ClassRarityMin.Set(hero, Mythic);
        ClassRarityMax.Set(hero, 0);
    }
    for (const auto& [id, copies] : CardIDs) {
        if (const auto card = OwnedCard(id))
            CountCard(*card, copies);
        else
            engine::LogWarning("CARD MISSING: " + std::to_string(id));
    }
}

void ServerDeck::CountCard(const ServerCard& card, int32_t copies) {
    RarityMin = std::min(RarityMin, card.Rarity);
    RarityMax = std::max(RarityMax, card.Rarity);
    ClassRarityMin.Set(card.Class, std::min(ClassRarityMin.Get(card.Class, Mythic), card.Rarity));
    ClassRarityMax.Set(card.Class, std::max(ClassRarityMax.Get(card.Class, 0), card.Rarity));
    // A card whose class has no hero in the deck changes the rarity and mythic figures, but not
    // the size. Three copies of such a card leave CardCount as it was.
    if (int32_t* count = Classes.Find(card.Class)) {
        *count += copies;
        CardCount += copies;
    }
    if (card.Rarity == Mythic) MythicCardsPerClass[card.Class] += copies;
}

// ---- editing ----------------------------------------------------------------------------------------------

void ServerDeck::Edited() {
    _needRefresh = true;
    Changed = true;
}

void ServerDeck::SetName(const std::string& name) {
    // The comparison must come before the assignment, and |= keeps the mark of an earlier edit
    // when the name stays the same.
    Changed |= Name != name;
    Name = name;
}

void ServerDeck::AddCard(int32_t card) {
    if (!CanAddCard(card)) return;
    // A card that is new to the deck starts from 0 copies here, so its entry becomes 1.
    ++CardIDs[card];
    UpdateCount();
    Edited();
}

void ServerDeck::RemoveCard(int32_t card) {
    if (GetCardNumber(card) == 0) return;
    // GetCardNumber also counts worn copies, so the card may have no entry here. An entry that
    // falls to 0 is removed, because EqualsContents would take a leftover one for a difference.
    if (int32_t* copies = CardIDs.Find(card); copies && --*copies < 1) CardIDs.Remove(card);
    UpdateCount();
    Edited();
}

// A number of 0 or less removes the entry. Changed is left alone, so a caller that makes a
// player's edit has to call Edited itself, as SetHeroID does.
void ServerDeck::SetCardNumber(int32_t card, int32_t number) {
    if (number > 0)
        CardIDs.Set(card, number);
    else
        CardIDs.Remove(card);
    _needRefresh = true;
    UpdateCount();
}

// Drops cards of this class until the deck is no larger than the rules allow. While the deck had no hero of
// the class, these cards did not count.
int32_t ServerDeck::DropSurplus(HeroClass hero) {
    const ServerRules* rules = Records::Rules();
    // Without rules or a positive maximum, the limit is the present size, and the loop does not
    // run.
    const int32_t most = rules && rules->DeckSizeMaximum > 0 ? rules->DeckSizeMaximum : CardCount;
    int32_t dropped = 0;
    while (CardCount > most) {
        int32_t last = 0;
        for (const auto& [id, copies] : CardIDs)
            if (const auto card = OwnedCard(id); card && card->Class == hero) last = id;
        // No card of the class is left to drop. Without this exit the loop would never end when
        // other classes alone exceed the limit.
        if (last == 0) break;
        SetCardNumber(last, GetCardNumber(last) - 1);
        ++dropped;
    }
    return dropped;
}

// Keeps the leaving hero's equipment for WearAgain, swaps the hero and then brings classes,
// equipment and counts into line with him. An id that the campaign does not know is still stored,
// but then no equipment is put back and no card is dropped.
int32_t ServerDeck::SetHeroID(int slot, int32_t hero) {
    const ServerCampaign* campaign = Records::Campaign();
    const auto next = campaign ? campaign->GetServerHero(hero) : nullptr;
    // Taken before UpdateDeckClasses rebuilds Heroes, as the old hero's class is needed for the
    // comparison below.
    const auto before = Heroes.Get(slot);
    int32_t& place = HeroIDs.at(static_cast<size_t>(slot));
    const ServerHeroEquipment worn = HeroEquipment.Get(slot);
    // Must happen before the equipment is cleared and before the id in this slot is overwritten.
    if (place > 0) _gearOf[place] = worn;
    if (before && next && before->Class != next->Class && HeroEquipment.Has(slot))
        HeroEquipment[slot].Clear();
    place = std::max(hero, 0);
    // WearAgain needs the new hero's class in Heroes, and DropSurplus needs a CardCount that
    // includes his class, so neither can move above the update that it depends on.
    UpdateDeckClasses();
    if (next && HeroEquipment.Get(slot) == ServerHeroEquipment()) WearAgain(slot, hero);
    UpdateCount();
    const int32_t dropped = next ? DropSurplus(next->Class) : 0;
    Edited();
    return dropped;
}

// A hero who returns to the deck gets his equipment back, except pieces that another hero wears by now.
void ServerDeck::WearAgain(int slot, int32_t hero) {
    const auto gear = _gearOf.find(hero);
    // The campaign is not checked for null: SetHeroID gets here only with a hero that the campaign
    // has returned.
    const ServerCampaign* campaign = Records::Campaign();
    for (int place = 0; place < ServerHeroEquipment::Places && gear != _gearOf.end(); ++place) {
        const auto card = campaign->GetCard(gear->second.GetCardID(place), true);
        if (card && CanAddEquipmentCard(*card, slot)) HeroEquipment[slot].SetCardID(place, card->CardID);
    }
}

// Does not check the deck rules; CanAddEquipmentCard does that. No recount is needed, because
// CardCount covers only the cards in CardIDs.
bool ServerDeck::SetHeroEquipmentID(int slot, int place, int32_t card) {
    ServerHeroEquipment& worn = HeroEquipment[slot];
    if (worn.GetCardID(place) == card) return false;
    worn.SetCardID(place, card);
    Edited();
    return true;
}

void ServerDeck::ClearDeck() {
    ServerDeck empty(DeckID);
    empty.Valid = Valid;
    empty.LastViewed = LastViewed;  // without this date every card would be marked as new
    Name.clear();
    CopyHeroAndCardDataFrom(empty);
}

// Replaces everything that describes the contents, but not DeckID, Name, the working copies, the
// filter or the offered cards. Both decks then share the same hero objects. The deck counts as
// edited afterwards.
void ServerDeck::CopyHeroAndCardDataFrom(const ServerDeck& deck) {
    CardCount = deck.CardCount;
    HeroIDs = deck.HeroIDs;
    HeroEquipment = deck.HeroEquipment;
    CardIDs = deck.CardIDs;
    Classes = deck.Classes;
    Heroes = deck.Heroes;
    MythicCardsPerClass = deck.MythicCardsPerClass;
    ClassRarityMin = deck.ClassRarityMin;
    ClassRarityMax = deck.ClassRarityMax;
    NewCards = deck.NewCards;
    NewEquipment = deck.NewEquipment;
    EmptyCards = deck.EmptyCards;
    EmptyEquipment = deck.EmptyEquipment;
    RarityMin = deck.RarityMin;
    RarityMax = deck.RarityMax;
    Valid = deck.Valid;
    LastViewed = deck.LastViewed;
    Edited();
}

// ---- deck rules -------------------------------------------------------------------------------------------

bool ServerDeck::CanAddCard(int32_t id) const {
    const auto card = OwnedCard(id);
    return card && CanAddCard(*card);
}

// Copies that heroes wear count towards both limits. With 3 copies owned and 2 allowed in a deck,
// the third is refused because 2 >= 2. The size and mythic checks rely on the last UpdateCount.
bool ServerDeck::CanAddCard(const ServerCard& card) const {
    const int32_t held = GetCardNumber(card.CardID);
    const ServerRules* rules = Records::Rules();
    if (held >= card.Number || held >= card.AllowedInDeck()) return false;
    if (rules && CardCount >= rules->DeckSizeMaximum) return false;
    return card.Rarity != Mythic || GetMythicCardNumber(card.Class) < MythicAllowedPerClassInDeck;
}

// All heroes draw on the same owned copies: if the player has one and another slot wears it, the
// answer is no. One hero cannot wear the same card twice, and a slot without a known hero takes
// nothing.
bool ServerDeck::CanAddEquipmentCard(const ServerCard& card, int slot) const {
    int32_t worn = 0;
    for (const auto& [each, equipment] : HeroEquipment) worn += equipment.GetCardCount(card.CardID);
    for (int place = 0; place < EquipmentPlaces; ++place)
        if (GetHeroEquipmentID(slot, place) == card.CardID) return false;
    if (worn >= card.Number) return false;
    const HeroClass hero = GetSlotClass(slot);
    return hero != HeroClass::None && (card.Class == HeroClass::All || card.Class == hero);
}

// With a minimum of 10, two heroes of one class need 20 cards of it. Cards of HeroClass::All do
// not help towards a hero's class, and a deck without heroes passes.
bool ServerDeck::HasMinClassCardsPerHero(int32_t minPerHero) const {
    ByClass<int32_t> needed;
    for (const auto& [slot, hero] : Heroes) needed[hero->Class] += minPerHero;
    return std::ranges::all_of(
        needed, [this](const auto& entry) { return Classes.Get(entry.first) >= entry.second; });
}

// ---- looking up -------------------------------------------------------------------------------------------

int32_t ServerDeck::GetCardNumber(int32_t card) const {
    int32_t number = CardIDs.Get(card);
    for (const auto& [slot, worn] : HeroEquipment) number += worn.GetCardCount(card);
    return number;
}

int32_t ServerDeck::GetHeroEquipmentID(int slot, int place) const {
    return HeroEquipment.Get(slot).GetCardID(place);
}

// Empty places and unknown cards are skipped, so an index in the result is not the place where the
// card is worn.
RecordList<ServerCard> ServerDeck::GetHeroEquipment(int slot) const {
    RecordList<ServerCard> worn;
    const ServerCampaign* campaign = Records::Campaign();
    for (int place = 0; campaign && place < EquipmentPlaces; ++place)
        if (const int32_t id = GetHeroEquipmentID(slot, place); id > 0)
            if (const auto card = campaign->GetCard(id, false)) worn.push_back(card);
    return worn;
}

int32_t ServerDeck::HeroReqLevel() const {
    int32_t level = -1;
    for (const auto& [slot, hero] : Heroes) level = std::max(level, hero->Level);
    return level;
}

bool ServerDeck::HasHero(int32_t hero) const { return std::ranges::find(HeroIDs, hero) != HeroIDs.end(); }

bool ServerDeck::Lists(int slot) const {
    return !FilterHeroIDs ||
           std::ranges::find(*FilterHeroIDs, HeroIDs[static_cast<size_t>(slot)]) != FilterHeroIDs->end();
}
// The range check must come first, because Lists uses the slot as an index without checking it.
bool ServerDeck::IsSlotVisible(int slot) const { return slot >= 0 && slot < HeroSlots && Lists(slot); }

// Goes by the ids, not by Heroes, so a hero whose record the campaign lacks is counted too.
int32_t ServerDeck::GetHeroCount() const {
    int32_t count = 0;
    for (int slot = 0; slot < HeroSlots; ++slot)
        count += HeroIDs[static_cast<size_t>(slot)] >= 1 && Lists(slot);
    return count;
}

int ServerDeck::GetFirstVisibleSlot() const {
    for (int slot = 0; slot < HeroSlots; ++slot)
        if (HeroIDs[static_cast<size_t>(slot)] != 0 && Lists(slot)) return slot;
    return -1;
}

HeroClass ServerDeck::GetSlotClass(int slot) const {
    const auto hero = Heroes.Get(slot);
    return hero ? hero->Class : HeroClass::None;
}

bool ServerDeck::IsEmpty() const {
    return CardIDs.empty() && std::ranges::none_of(HeroIDs, [](int32_t hero) { return hero >= 1; });
}

std::string ServerDeck::GetPrintName() const {
    return Name.empty() ? "Party #" + std::to_string(DeckID) : Name;
}

// Leaves out cards that the campaign does not know and cards whose class has no hero, although
// both stay in CardIDs. Without a campaign the text is therefore empty.
std::string ServerDeck::ToString() const {
    const ServerCampaign* campaign = Records::Campaign();
    if (!campaign || campaign->Cards.empty()) engine::LogInfo("CARDS NOT LOADED");
    if (Classes.empty()) engine::LogInfo("DECK CLASSES NOT LOADED");
    std::string text;
    for (const auto& [id, copies] : CardIDs) {
        const auto card = OwnedCard(id);
        if (!card || !Classes.Has(card->Class)) continue;
        text += (text.empty() ? "" : ",") + std::to_string(id) + "=" + std::to_string(copies);
    }
    return text;
}

void ServerDeck::AddToVanePackage(VanePackage& package, const std::string& prefix) const {
    package.AddValue(prefix + "deckID", DeckID);
    package.AddValue(prefix + "name", Name);
    package.AddValue(prefix + "cards", ToString());
    std::string heroes;
    // Empty slots are written as 0, so that the position gives the slot: "12,0,7" has no hero in
    // the middle one.
    for (const int32_t hero : HeroIDs) heroes += (heroes.empty() ? "" : ",") + std::to_string(hero);
    package.AddValue(prefix + "heroes", heroes);
    for (int slot = 0; slot < HeroSlots; ++slot)
        if (const ServerHeroEquipment* worn = HeroEquipment.Find(slot))
            package.AddValue(prefix + "heq" + std::to_string(slot), worn->ToString());
}
