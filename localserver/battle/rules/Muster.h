#pragma once
#include "base/Json.h"
#include "battle/rules/Unit.h"

#include <map>
#include <string>
#include <vector>

// Makes units: creatures of a kind, and heroes, with the values of their level.
class Muster {
  public:
    // The effect on units that play no cards, such as most creatures.
    static constexpr const char* PlaysNoCards = "cpc";

    Muster() = default;
    // The world's creatures.json and heroes.json.
    Muster(const Json& creatures, const Json& heroes);
    bool Knows(const std::string& kind) const { return _kinds.contains(kind); }
    bool KnowsHero(int hero) const { return _heroes.contains(hero); }
    // Makes a unit with full life and without an id. An unknown kind has 1 life and cannot move.
    Unit Make(const std::string& kind, int level) const;
    Unit MakeHero(int hero, int level) const;
    // Gives a creature of a challenge a quarter more life, and lets it play cards if its kind can.
    void MakeElite(Unit& creature) const;

  private:
    std::map<std::string, Json> _kinds{};
    std::map<int, Json> _heroes{};
};

// The heroes of one side in a battle, with their cards.
struct Party {
    struct Member {
        Unit Hero{};
        std::vector<int> Worn{};  // cards in play on the hero from the start
    };
    struct Copy {
        int Number = 0;
        bool IsUpgraded = false;
    };
    std::vector<Member> Members{};
    std::vector<Unit> AtHome{};  // the player's heroes who are not in this battle
    std::vector<Copy> Deck{};    // the cards won last come first
    std::vector<Copy> Skills{};  // cards that the heroes add to the deck
    int LeastCards = 0;          // a smaller deck is filled up with basic cards
    int LeastOfClass = 0;        // cards of his class that each hero needs; basic cards replace missing ones
    bool IsOwnFirst = false;     // the player's own cards are drawn before the basic ones
    std::vector<int> OnTop{};    // cards that are drawn first, in this order
    std::map<int, int> Potions{};  // how many of each potion the player has, by number
};
