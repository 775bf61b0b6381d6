#pragma once
#include "state/NewerKeys.h"

#include <map>
#include <string>
#include <utility>
#include <vector>

// Copies by card, in the order in which the cards have come in.
class CardCounts {
  public:
    CardCounts() = default;
    explicit CardCounts(const Json& kept);
    Json Save() const;

    int Of(int card) const;          // 0 for a card that is not there
    void Set(int card, int copies);  // with 0 copies the card goes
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
    bool IsValid = false;                  // has a hero
    std::vector<int> Heroes{};             // 0: nobody has this place
    std::vector<std::vector<int>> Worn{};  // pieces of each place; 0: none
    CardCounts Cards{};
    // Of heroes who have left the party: their cards and pieces come back with them.
    CardCounts CardsOfOthers{};
    std::map<int, std::vector<int>> WornByOthers{};
    NewerKeys Newer{};

    int HeroAt(std::size_t place) const;  // 0: nobody
    const std::vector<int>& WornAt(std::size_t place) const;
    bool operator==(const PlayerDeck&) const = default;
};
