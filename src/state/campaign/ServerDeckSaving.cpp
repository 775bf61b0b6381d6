// The working copy of a deck, its saving, and what is new for it.
#include "state/campaign/DeckMerger.h"
#include "state/campaign/ServerCampaign.h"
#include "state/campaign/ServerDeck.h"
#include "state/cards/ServerCard.h"
#include "state/upward/Records.h"

// Later calls return the same copy, so edits add up in it. Seen is written only once, from the
// deck as it was before the first edit.
std::shared_ptr<ServerDeck> ServerDeck::StartDraftVersion() {
    if (!Work) {
        Work = Copy();
        Work->Seen = DeckMerger::Write(*this);
    }
    return Work;
}

// Compares only what a player can edit; Valid, LastViewed and the badges do not matter. With equal
// sizes, finding each entry of one map in the other is enough, whatever their order.
bool ServerDeck::EqualsContents(const ServerDeck& deck) const {
    const auto equal = [](const auto& a, const auto& b) {
        return a.size() == b.size() && std::ranges::all_of(a, [&](const auto& entry) {
                   const auto* other = b.Find(entry.first);
                   return other && *other == entry.second;
               });
    };
    return Name == deck.Name && HeroIDs == deck.HeroIDs && equal(HeroEquipment, deck.HeroEquipment) &&
           equal(CardIDs, deck.CardIDs);
}

void ServerDeck::SaveToServer() {
    if (ServerCampaign* campaign = Records::Campaign(); campaign && Work) campaign->DeckEdits.Save(*this);
}

// Also sends edits whose request was lost with the connection.
void ServerDeck::SaveEdits() {
    if (Work && !Work->EqualsContents(*this)) SaveToServer();
}

void ServerDeck::SaveEdits(const std::shared_ptr<ServerDeck>& copy) {
    // A record that has replaced the old one has no working copy yet, so it takes over the
    // screen's copy if that differs. A working copy that is already there is kept.
    if (!Work && !copy->EqualsContents(*this)) Work = copy;
    // While a save is under way nothing more is sent, and the edits wait in Work.
    if (!Saving) SaveEdits();
}

void ServerDeck::MarkAsViewed() {
    LastViewed = engine::Clock::UtcNow();
    // GetDisplayVersion may hand out either copy, so they need the new time as well.
    if (Saving) Saving->LastViewed = LastViewed;
    if (Work) Work->LastViewed = LastViewed;
}

bool ServerDeck::IsNews(const ServerCard& card) const { return card.New && LastViewed < card.LastNew; }

void ServerDeck::OfferCards(RecordList<ServerCard> cards) {
    // The marks are set on the card objects here, so a later MarkAsViewed shows in the badges only
    // after the cards are offered again.
    for (const auto& card : cards) card->SetMarkAsNew(IsNews(*card));
    CardsAvailable = std::move(cards);
    _needRefresh = true;
}

void ServerDeck::RefreshActualNewCards() {
    // Counts only when something has changed since the last call, as the badge queries all come
    // through here.
    if (!std::exchange(_needRefresh, false)) return;
    _actualNewCardsByClass.Clear();
    _actualNewEquipmentBySlot = _actualEquipmentBySlot = {};
    for (const auto& card : CardsAvailable) {
        // A card for all classes counts under every entry of Classes, any other only under its
        // own.
        if (card->MainType == CardMainType::Ability && card->MarkAsNew() && CanAddCard(*card))
            for (const auto& [hero, count] : Classes)
                if (card->Class == HeroClass::All || card->Class == hero) ++_actualNewCardsByClass[hero];
        if (card->MainType != CardMainType::Equipment) continue;
        const int place = card->SubType == CardSubType::Weapon ? 0 : 1;
        for (int slot = 0; slot < HeroSlots; ++slot) {
            if (!CanAddEquipmentCard(*card, slot)) continue;
            // Each slot has two neighbouring entries: slot 2, place 1 gives 2 * 2 + 1 = 5.
            const auto key = static_cast<size_t>(slot) * EquipmentPlaces + static_cast<size_t>(place);
            ++_actualEquipmentBySlot[key];
            _actualNewEquipmentBySlot[key] += card->MarkAsNew();
        }
    }
}

// Place -1 adds both places of the slot: for slot 1, entries 2 and 3. A slot or place out of range
// gives 0.
int32_t ServerDeck::Sum(const std::array<int32_t, Places>& counts, int slot, int place) {
    if (slot < 0 || slot >= HeroSlots || place >= EquipmentPlaces) return 0;
    const auto first = static_cast<size_t>(slot) * EquipmentPlaces;
    return place < 0 ? counts[first] + counts[first + 1] : counts[first + static_cast<size_t>(place)];
}

bool ServerDeck::HasNewCards(HeroClass hero) {
    RefreshActualNewCards();
    return _actualNewCardsByClass.Get(hero) > 0;
}
bool ServerDeck::HasNewEquipment(int slot, int place) {
    RefreshActualNewCards();
    return Sum(_actualNewEquipmentBySlot, slot, place) > 0;
}
bool ServerDeck::HasAvailableEquipment(int slot, int place) {
    RefreshActualNewCards();
    return Sum(_actualEquipmentBySlot, slot, place) > 0;
}
