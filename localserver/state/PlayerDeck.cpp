/*
 * Loads and saves a party through one table of keys, and holds the copies of each card as a short
 * list that is searched from the front. Reading and Set both keep out cards without copies, so an
 * entry always stands for at least one copy. Lookups by place answer with 0 or an empty list
 * beyond the end.
 */
#include "state/PlayerDeck.h"

#include "state/Stored.h"

#include <algorithm>

template <>
constexpr auto Stored::Fields<PlayerDeck> = std::tuple(Field{"name", &PlayerDeck::Name},
                                                       Field{"valid", &PlayerDeck::IsValid},
                                                       Field{"heroes", &PlayerDeck::Heroes},
                                                       Field{"worn", &PlayerDeck::Worn},
                                                       Field{"cards", &PlayerDeck::Cards},
                                                       Field{"kept", &PlayerDeck::CardsOfOthers},
                                                       Field{"gear", &PlayerDeck::WornByOthers});

PlayerDeck::PlayerDeck(const Json& kept) { Stored::ReadFields(*this, kept); }

Json PlayerDeck::Save() const { return Stored::WriteFields(*this); }

CardCounts::CardCounts(const Json& kept) {
    for (const auto& [card, copies] : kept.AsMembers())
        if (copies.Int() > 0) _entries.emplace_back(std::stoi(card), int(copies.Int()));
}

Json CardCounts::Save() const {
    Json kept = Json::Object();
    for (const auto& [card, copies] : _entries) kept[std::to_string(card)] = copies;
    return kept;
}

int CardCounts::Of(int card) const {
    const auto entry = std::ranges::find(_entries, card, &std::pair<int, int>::first);
    return entry == _entries.end() ? 0 : entry->second;
}

// A new count leaves the card at its place in the order, but a card that is removed and added
// again goes to the end. Equality compares the order too, so two lists with the same counts can
// differ.
void CardCounts::Set(int card, int copies) {
    const auto entry = std::ranges::find(_entries, card, &std::pair<int, int>::first);
    if (entry == _entries.end()) {
        if (copies > 0) _entries.emplace_back(card, copies);
    } else if (copies > 0) {
        entry->second = copies;
    } else {
        _entries.erase(entry);
    }
}

int CardCounts::Sum() const {
    int sum = 0;
    for (const auto& [card, copies] : _entries) sum += copies;
    return sum;
}

int PlayerDeck::HeroAt(std::size_t place) const { return place < Heroes.size() ? Heroes[place] : 0; }

// The empty list is static because a reference to it is returned, which has to outlive the call.
const std::vector<int>& PlayerDeck::WornAt(std::size_t place) const {
    static const std::vector<int> Nothing{};
    return place < Worn.size() ? Worn[place] : Nothing;
}
