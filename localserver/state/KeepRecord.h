#pragma once
#include "state/PlayerDeck.h"

#include <cstdint>
#include <map>
#include <optional>
#include <vector>

// How long a card has stood in a keep since it last earned something. All its copies in the keep earn at the
// same time: when the average of their times is long enough.
struct CardTime {
    std::int64_t Spent = 0;               // seconds in the keep before `Since`: the average of its copies
    std::vector<std::int64_t> Each{};     // seconds in the keep for each copy, the longest first
    std::optional<std::int64_t> Since{};  // the time since which it stands there; may lie in the future
    std::optional<std::int64_t> Paid{};   // the week in which it has last brought its earnings
    NewerKeys Newer{};

    bool operator==(const CardTime&) const = default;
};

// A player's keep, which others can raid.
struct KeepRecord {
    KeepRecord() = default;
    explicit KeepRecord(const Json& kept);
    Json Save() const;

    int Battlefield = 0;                  // the card of the battlefield; 0: none
    std::vector<int> Cards{};             // the card on each place of the battlefield; 0: none
    int Deck = 1;                         // the deck that defends the keep
    std::optional<PlayerDeck> Company{};  // defends the keep while that deck has no heroes
    std::map<int, CardTime> Times{};      // by card
    NewerKeys Newer{};

    bool operator==(const KeepRecord&) const = default;
};
