#include "state/decks/DeckEdits.h"

#include "engine/data/JsonWriter.h"
#include "foundation/text/Util.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/decks/ServerDeck.h"
#include "state/hub/GameManager.h"
#include "state/rules/ServerRules.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <map>
#include <set>

using Quillvane::GameManager;

namespace {

// As the server writes a deck. The same contents give the same text.
std::string Written(const ServerDeck& deck) {
    engine::JsonWriter text;
    text.BeginObject()
        .Member("ID", deck.DeckID)
        .Member("n", deck.Name)
        .Member("hs", fmt::format("{}", fmt::join(deck.HeroIDs, "|")))
        .Key("heq")
        .BeginArray();
    for (int slot = 0; slot < ServerDeck::HeroSlots; ++slot) {
        text.BeginArray();
        for (int place = 0; place < ServerHeroEquipment::Places; ++place)
            text.Value(deck.GetHeroEquipmentID(slot, place));
        text.EndArray();
    }
    std::string cards;
    for (const auto& [id, copies] : std::map(deck.CardIDs.begin(), deck.CardIDs.end()))
        cards += fmt::format("{}{}={}", cards.empty() ? "" : ";", id, copies);
    return text.EndArray().Member("cards", cards).EndObject().Text();
}

std::string NameIn(const engine::Json& deck) { return deck["n"].ToCompact(); }
std::string GearIn(const engine::Json& deck) { return deck["heq"].ToCompact(); }
std::string ContentsIn(const engine::Json& deck) {
    return deck["hs"].ToCompact() + GearIn(deck) + deck["cards"].ToCompact();
}

// Makes his changes of the cards anew, on top of those that the deck has now. Where it gets too large, it is
// as he has left it.
void LayCards(ServerDeck& edited, const ServerDeck& before, const ServerDeck& now) {
    std::map<int32_t, int32_t> cards(now.CardIDs.begin(), now.CardIDs.end());
    for (const auto& [id, copies] : edited.CardIDs) cards[id] += copies;
    for (const auto& [id, copies] : before.CardIDs) cards[id] -= copies;
    int32_t all = 0;
    for (const auto& [id, copies] : cards) all += std::max(copies, 0);
    if (const ServerRules* rules = GameManager::Rules(); !rules || all > rules->DeckSizeMaximum) return;
    for (const auto& [id, copies] : cards) edited.SetCardNumber(id, copies);
}

// The server may have added cards for a hero who had none, and takes none that nobody in the deck can play.
bool HasArrived(const ServerDeck& edited, const ServerDeck& deck) {
    ServerDeck same = edited;
    same.CardIDs = deck.CardIDs;
    if (Written(same) != Written(deck)) return false;
    const ServerCampaign* campaign = GameManager::Campaign();
    const auto classOf = [&](int32_t id) {
        const auto card = campaign ? campaign->GetCard(id, true) : nullptr;
        return card ? card->Class : HeroClass::None;
    };
    std::set<HeroClass> chosen;
    for (const auto& [id, copies] : edited.CardIDs)
        if (const HeroClass hero = classOf(id); edited.Classes.Has(hero)) chosen.insert(hero);
    // Copies that he owns no longer are missing nowhere.
    const auto copiesIn = [&](const ServerDeck& one, int32_t id) {
        const auto card = campaign ? campaign->GetCard(id, true) : nullptr;
        return card ? std::min(one.CardIDs.Get(id), card->Number) : one.CardIDs.Get(id);
    };
    const auto isIn = [&](const ServerDeck& all) {
        return std::ranges::all_of(all.CardIDs, [&](const auto& entry) {
            const int32_t id = entry.first;
            return !chosen.contains(classOf(id)) || copiesIn(edited, id) == copiesIn(deck, id);
        });
    };
    return isIn(edited) && isIn(deck);
}

// Whoever builds a party on a free place overwrites none that another device has put there meanwhile.
std::shared_ptr<ServerDeck> PlaceOf(const engine::Json& left, const RecordTable<ServerDeck>& decks) {
    const auto deck = decks.Get(left["to"]["ID"].Int());
    if (!deck) return nullptr;
    const auto before = deck->Copy();
    before->UpdateFromJSON(left["from"]);
    if (!before->IsEmpty() || deck->IsEmpty() ||
        ContentsIn(left["to"]) == ContentsIn(engine::Json::Parse(Written(*deck))))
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

// Another device may have changed the deck since. What he has not touched here stays as that one has left it;
// of what both have changed the later counts.
void DeckEdits::Resume(ServerDeck& deck, const engine::Json& from, const engine::Json& to) {
    const engine::Json now = engine::Json::Parse(Written(deck));
    const auto edited = deck.Copy(), before = deck.Copy();
    edited->UpdateFromJSON(to);
    edited->DeckID = deck.DeckID;
    before->UpdateFromJSON(from);
    const bool hasSameHeroes = edited->HeroIDs == before->HeroIDs && deck.HeroIDs == before->HeroIDs;
    const auto gearOrAll = hasSameHeroes ? &GearIn : &ContentsIn;
    if (NameIn(to) == NameIn(from)) edited->Name = deck.Name;
    if (ContentsIn(to) == ContentsIn(from)) {
        edited->CopyHeroAndCardDataFrom(deck);
    } else if (hasSameHeroes) {
        LayCards(*edited, *before, deck);
        if (GearIn(to) == GearIn(from)) edited->HeroEquipment = deck.HeroEquipment;
    }
    const auto haveBoth = [&](const auto& part) {
        return part(to) != part(from) && part(now) != part(from) && part(now) != part(to);
    };
    edited->Valid = deck.Valid;
    edited->Changed = true;
    _resumed.push_back(edited);
    const bool isLater = _edits.AreRecent() || !(haveBoth(NameIn) || haveBoth(*gearOrAll));
    if (isLater && !HasArrived(*edited, deck)) deck.SaveEdits(edited);
}

void DeckEdits::Keep(const RecordTable<ServerDeck>& decks) {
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
            .Member("from", engine::Json::Parse(Written(*deck)))
            .Member("to", engine::Json::Parse(Written(*deck->Work)))
            .EndObject();
    }
    _edits.Keep(isAny ? edits.EndArray().Text() : "");
}
