/*
 * Keeps deck changes that the server has not taken yet, and resumes them once the decks are there
 * again. Keep writes two texts for a deck whose working copy differs: `from`, the deck without the
 * changes, and `to`, the deck with them. Restore takes these pairs back, PlaceOf finds a deck for
 * the change, and Resume merges it into the present contents and saves the result. Merged decks
 * wait in _resumed until a later Keep finds no working copy on their deck, and checks whether they
 * have arrived.
 */
#include "state/decks/DeckEdits.h"

#include "engine/data/JsonWriter.h"
#include "foundation/text/Util.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/decks/DeckMerger.h"
#include "state/decks/ServerDeck.h"
#include "state/hub/GameManager.h"

#include <algorithm>
#include <set>

using Quillvane::GameManager;

namespace {

// Number and name are left out, so the same party on another place or under another name counts as
// equal.
std::string ContentsIn(const engine::Json& deck) {
    return deck["hs"].ToCompact() + deck["heq"].ToCompact() + deck["cards"].ToCompact();
}

// The server may have added cards for a hero who had none, and takes none that nobody in the deck can play.
bool HasArrived(const ServerDeck& edited, const ServerDeck& deck) {
    // With the cards made equal, the texts compare the rest: number, name, heroes and equipment.
    // The cards follow below under looser rules.
    ServerDeck same = edited;
    same.CardIDs = deck.CardIDs;
    if (DeckMerger::Write(same) != DeckMerger::Write(deck)) return false;
    const ServerCampaign* campaign = GameManager::Campaign();
    const auto classOf = [&](int32_t id) {
        const auto card = campaign ? campaign->GetCard(id, true) : nullptr;
        return card ? card->Class : HeroClass::None;
    };
    // The deck's classes for which the player has chosen at least one card. Cards of other classes
    // are not compared.
    std::set<HeroClass> chosen;
    for (const auto& [id, copies] : edited.CardIDs)
        if (const HeroClass hero = classOf(id); edited.Classes.Has(hero)) chosen.insert(hero);
    // Copies that he owns no longer are missing nowhere.
    const auto copiesIn = [&](const ServerDeck& one, int32_t id) {
        // With 3 copies in the edited deck, 2 owned and 2 in the server's deck, both sides count 2
        // and match.
        const auto card = campaign ? campaign->GetCard(id, true) : nullptr;
        return card ? std::min(one.CardIDs.Get(id), card->Number) : one.CardIDs.Get(id);
    };
    const auto isIn = [&](const ServerDeck& all) {
        return std::ranges::all_of(all.CardIDs, [&](const auto& entry) {
            const int32_t id = entry.first;
            return !chosen.contains(classOf(id)) || copiesIn(edited, id) == copiesIn(deck, id);
        });
    };
    // Both directions are needed: a card may be missing from either deck, and a single pass would
    // overlook those of one side.
    return isIn(edited) && isIn(deck);
}

// Whoever builds a party on a free place overwrites none that another device has put there meanwhile.
std::shared_ptr<ServerDeck> PlaceOf(const engine::Json& left, const RecordTable<ServerDeck>& decks) {
    const auto deck = decks.Get(left["to"]["ID"].Int());
    if (!deck) return nullptr;
    const auto before = deck->Copy();
    before->UpdateFromJSON(left["from"]);
    // The old place serves if the party existed before, if the place is still free, or if it
    // already holds the wanted contents. If party 4 was free and now holds something else, the
    // change moves to another free party that the player may use.
    if (!before->IsEmpty() || deck->IsEmpty() ||
        ContentsIn(left["to"]) == ContentsIn(engine::Json::Parse(DeckMerger::Write(*deck))))
        return deck;
    const ServerCampaign* campaign = GameManager::Campaign();
    for (const auto& [id, other] : decks)
        if (campaign && id <= campaign->DecksAvailable && other->IsEmpty() && !other->Work) return other;
    UnsavedEdits::TellLost("Party", "party " + std::to_string(deck->DeckID));
    return nullptr;
}

}  // namespace

void DeckEdits::Restore(const RecordTable<ServerDeck>& decks) {
    for (const engine::Json& left : _edits.TakeLeft().Elements())
        if (const auto deck = PlaceOf(left, decks)) Resume(*deck, left["from"], left["to"]);
}

// Of what two devices have changed the later counts.
void DeckEdits::Resume(ServerDeck& deck, const engine::Json& from, const engine::Json& to) {
    const auto before = deck.Copy(), edited = deck.Copy();
    before->UpdateFromJSON(from);
    edited->UpdateFromJSON(to);
    if (HasArrived(*edited, deck)) return;
    const DeckMerger changes(*before, *edited, deck, _edits.AreRecent());
    const std::shared_ptr<ServerDeck>& merged = changes.Merged();
    // Ties the result to the place that PlaceOf has found, since Keep looks the deck up again by
    // this number.
    merged->DeckID = deck.DeckID;
    merged->Valid = deck.Valid;
    merged->Changed = true;
    _resumed.push_back(merged);
    if (DeckMerger::Write(*merged) != DeckMerger::Write(deck)) deck.SaveEdits(merged);
    if (changes.HasLost()) UnsavedEdits::TellPartlyLost("Party", Util::Foreign(merged->GetPrintName()));
}

void DeckEdits::Keep(const RecordTable<ServerDeck>& decks) {
    // A deck that is gone by now is dropped here without a message.
    std::erase_if(_resumed, [&](const auto& edited) {
        const auto deck = decks.Get(edited->DeckID);
        if (deck && deck->Work) return false;
        if (deck && !HasArrived(*edited, *deck))
            UnsavedEdits::TellLost("Party", Util::Foreign(edited->GetPrintName()));
        return true;
    });
    engine::JsonWriter edits;
    edits.BeginArray();
    bool isAny = false;
    for (const auto& [id, deck] : decks) {
        if (!deck->Work || deck->Work->EqualsContents(*deck)) continue;
        isAny = true;
        edits.BeginObject()
            .Member("from", engine::Json::Parse(DeckMerger::Write(*deck)))
            .Member("to", engine::Json::Parse(DeckMerger::Write(*deck->Work)))
            .EndObject();
    }
    _edits.Keep(isAny ? edits.EndArray().Text() : "");
}
