/*
 * Merges a player's deck changes into a deck that may have changed elsewhere meanwhile, from three
 * versions: before his edits, after them, and as it is now. The constructor starts from a copy of
 * the present deck and goes through the name, the hero slots and the cards. What the player left
 * alone keeps its present value. If both sides gave a name or a slot different values, the
 * player's wins and _hasClash is set, while changes in card numbers are added up.
 */
#include "state/decks/DeckMerger.h"

#include "engine/data/JsonWriter.h"
#include "state/decks/ServerDeck.h"
#include "state/hub/GameManager.h"
#include "state/rules/ServerRules.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <map>
#include <set>

using Quillvane::GameManager;

std::string DeckMerger::Write(const ServerDeck& deck) {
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
    // Sorting by id makes the text independent of the table's order, so decks can be compared as
    // texts. Two copies of card 3 and one of card 15 give 3=2;15=1.
    for (const auto& [id, copies] : std::map(deck.CardIDs.begin(), deck.CardIDs.end()))
        cards += fmt::format("{}{}={}", cards.empty() ? "" : ";", id, copies);
    return text.EndArray().Member("cards", cards).EndObject().Text();
}

DeckMerger::DeckMerger(const ServerDeck& before, const ServerDeck& edited, const ServerDeck& now)
    : _before(before), _edited(edited), _merged(now.Copy()) {
    if (edited.Name != before.Name) {
        _hasClash |= now.Name != before.Name && now.Name != edited.Name;
        _merged->Name = edited.Name;
    }
    for (int slot = 0; slot < ServerDeck::HeroSlots; ++slot) TakeHero(slot);
    // If the player put hero 7 into the first slot and another device put him into the third,
    // merging by slot yields him twice. Then the player's whole line-up counts.
    if (HasTwins()) {
        _hasClash = true;
        _merged->HeroIDs = edited.HeroIDs;
        _merged->HeroEquipment = edited.HeroEquipment;
    }
    TakeCards();
    _merged->UpdateFromJSON(engine::Json::Parse(Write(*_merged)));
}

std::vector<int32_t> DeckMerger::HeroOf(const ServerDeck& deck, int slot) {
    std::vector<int32_t> hero{deck.HeroIDs[static_cast<size_t>(slot)]};
    for (int place = 0; place < ServerHeroEquipment::Places; ++place)
        hero.push_back(deck.GetHeroEquipmentID(slot, place));
    return hero;
}

void DeckMerger::TakeHero(int slot) {
    const auto before = HeroOf(_before, slot), edited = HeroOf(_edited, slot), now = HeroOf(*_merged, slot);
    // Hero and equipment count as one unit: if the player changed a single item, the slot takes
    // his hero too.
    if (edited == before) return;
    _hasClash |= now != before && now != edited;
    _merged->HeroIDs[static_cast<size_t>(slot)] = edited.front();
    _merged->HeroEquipment.Set(slot, _edited.HeroEquipment.Get(slot));
}

bool DeckMerger::HasTwins() const {
    std::set<int32_t> heroes;
    return std::ranges::any_of(_merged->HeroIDs,
                               [&](int32_t hero) { return hero > 0 && !heroes.insert(hero).second; });
}

void DeckMerger::TakeCards() {
    std::map<int32_t, int32_t> cards(_merged->CardIDs.begin(), _merged->CardIDs.end());
    // Going through both decks also reaches cards that the player took out or added. An id in both
    // gives the same result twice, as `now` comes from the untouched deck.
    for (const ServerDeck* deck : {&_before, &_edited})
        for (const auto& [id, copies] : deck->CardIDs) {
            const int32_t now = _merged->CardIDs.Get(id), edited = _edited.CardIDs.Get(id);
            // From 1 copy before, 3 edited and 2 now come 2 + 3 - 1 = 4. If both sides went to 3,
            // it stays 3.
            cards[id] = now == edited ? now : now + edited - _before.CardIDs.Get(id);
        }
    int32_t all = 0;
    // A sum can fall below zero, as 1 + 0 - 2 = -1, and then counts as no copy.
    for (const auto& [id, copies] : cards) all += std::max(copies, 0);
    const ServerRules* rules = GameManager::Rules();
    if (rules && all > rules->DeckSizeMaximum) {
        _hasClash = true;
        cards = {_edited.CardIDs.begin(), _edited.CardIDs.end()};
    }
    _merged->CardIDs.Clear();
    for (const auto& [id, copies] : cards)
        if (copies > 0) _merged->CardIDs.Set(id, copies);
}
