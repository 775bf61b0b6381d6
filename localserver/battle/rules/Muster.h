#pragma once
#include "base/Json.h"
#include "battle/rules/Unit.h"

#include <map>
#include <string>
#include <vector>

// Makes all who fight: creatures by their kind, heroes by their class, both by their level.
class Muster {
  public:
    // The effect on those who fight for the player without being his heroes.
    static constexpr const char* PlaysNoCards = "cpc";

    Muster() = default;
    // The two authored lists of the world.
    Muster(const Json& creatures, const Json& heroes);
    bool Knows(const std::string& kind) const { return _kinds.contains(kind); }
    bool KnowsHero(int hero) const { return _heroes.contains(hero); }
    // With full life, and no id yet. Who is unknown has one life and does nothing.
    Unit Make(const std::string& kind, int level) const;
    Unit MakeHero(int hero, int level) const;
    // In a challenge a creature is tougher, and plays cards.
    void MakeElite(Unit& creature) const;

  private:
    std::map<std::string, Json> _kinds{};
    std::map<int, Json> _heroes{};
};

// Who comes to a battle for one side, and with what.
struct Party {
    struct Member {
        Unit Hero{};
        std::vector<int> Worn{};  // lies on the hero as cards in play
    };
    struct Copy {
        int Number = 0;
        bool IsUpgraded = false;
    };
    std::vector<Member> Members{};
    std::vector<Unit> AtHome{};    // heroes who have not come
    std::vector<Copy> Deck{};      // the last won first
    std::vector<Copy> Skills{};    // cards that the heroes add to it
    int LeastCards = 0;            // filled up with basic cards
    int LeastOfClass = 0;          // for each hero, or they are filled up too
    bool IsOwnFirst = false;       // basic cards are drawn when there are no others
    std::vector<int> OnTop{};      // drawn first, in this order
    std::map<int, int> Potions{};  // by their number, how many the player has
};
