#pragma once
#include "state/NewerKeys.h"

#include <map>
#include <string>
#include <utility>
#include <vector>

// The number of copies of each card, in the order in which the cards were added.
class CardCounts {
  public:
    CardCounts() = default;
    explicit CardCounts(const Json& kept);
    Json Save() const;

    int Of(int card) const;          // 0 for a card that is not there
    void Set(int card, int copies);  // 0 removes the card
    int Sum() const;
    bool IsEmpty() const { return _entries.empty(); }
    auto begin() const { return _entries.begin(); }
    auto end() const { return _entries.end(); }
    bool operator==(const CardCounts&) const = default;

  private:
    std::vector<std::pair<int, int>> _entries{};
};

// A party: its heroes by their places, what each of them wears, and the cards that they play.
struct PlayerDeck {
    PlayerDeck() = default;
    explicit PlayerDeck(const Json& kept);
    Json Save() const;

    std::string Name{};
    bool IsValid = false;                  // has at least one hero
    std::vector<int> Heroes{};             // the hero on each place; 0: none
    std::vector<std::vector<int>> Worn{};  // the gear on each place; 0: none
    CardCounts Cards{};
    // Cards and gear of heroes who have left the party, for when they come back.
    CardCounts CardsOfOthers{};
    std::map<int, std::vector<int>> WornByOthers{};
    NewerKeys Newer{};

    int HeroAt(std::size_t place) const;  // 0 for an empty place
    const std::vector<int>& WornAt(std::size_t place) const;
    bool operator==(const PlayerDeck&) const = default;
};
