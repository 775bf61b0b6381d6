#pragma once
#include "state/PlayerDeck.h"

#include <cstdint>
#include <map>
#include <optional>
#include <vector>

// How long a card has stood in a keep. Equal ones share their time.
struct CardTime {
    std::int64_t Spent = 0;               // seconds, until it was taken away last
    std::vector<std::int64_t> Each{};     // the same of each copy, the longest first
    std::optional<std::int64_t> Since{};  // when it stands there now; may be still to come
    std::optional<std::int64_t> Paid{};   // the week in which it has paid its owner
    NewerKeys Newer{};

    bool operator==(const CardTime&) const = default;
};

// What raiders meet at a player's.
struct KeepRecord {
    KeepRecord() = default;
    explicit KeepRecord(const Json& kept);
    Json Save() const;

    int Battlefield = 0;                  // a card; 0: none
    std::vector<int> Cards{};             // by the places of the battlefield; 0: none
    int Deck = 1;                         // that defends it
    std::optional<PlayerDeck> Company{};  // defends it as long as nobody leads the deck
    std::map<int, CardTime> Times{};      // by card
    NewerKeys Newer{};

    bool operator==(const KeepRecord&) const = default;
};
