#pragma once
#include "battle/rules/Battle.h"
#include "battle/story/Traveller.h"
#include "battle/told/Occasion.h"

#include <array>
#include <string>
#include <vector>

class CardList;

// What clients read of a unit on the board, apart from its place.
struct Values {
    // The key of each number in an update. Records have them in the same order.
    static constexpr std::array Keys{"ml", "al", "ap", "po", "l",  "lm",  "p", "m", "s",
                                     "a",  "am", "r",  "re", "dm", "dmi", "c", "pc"};

    static constexpr std::size_t Life = 4, Power = 6;

    std::array<int, Keys.size()> Numbers{};
    std::string Effects{}, Elements{};
};

// Prints who and what is in a battle as clients read it: mostly texts with fields between bars.
class BattleRecords {
  public:
    BattleRecords(const Battle& battle, const Occasion& occasion, const CardList& cards)
        : _battle(battle), _occasion(occasion), _cards(cards) {}

    Values ValuesOf(const Unit& unit) const;
    std::string Print(const Unit& unit) const;
    std::string Print(const Card& card) const;
    Json Print(const std::vector<Card>& cards) const;
    // A user, by how many cards and potions this side has.
    std::string PrintUser(Side side) const;
    // The same with the user's name, and how the battle has ended for this side.
    std::string PrintUser(Side side, Outcome outcome) const;
    // The player's potions of which none is left for this battle, whatever he has at home.
    Json PrintSpent() const;
    static Json Print(const std::map<std::string, Zone>& ground);  // map objects by kind and name
    // An element of a scene, with the records of the cards that it names by their numbers.
    Json PrintShown(Json element) const;

    // How many turns a card of the list lies there before it is told otherwise.
    int ExpiresAfter(int card) const;
    // How it looks when a card strikes.
    std::string EffectOf(int card) const;

  private:
    std::string FigureOf(const Unit& unit) const;
    std::string PrintCounts(Side side) const;
    // By its number in the card list or the id of a copy, alone or in an object that says how many there are.
    std::string PrintNamed(const Json& card, const Json& own = {}) const;
    Json PrintGoods(const Json& shop) const;
    Json PrintLoot(const Json& rewards) const;
    Json PrintFilling() const;

    const Battle& _battle;
    const Occasion& _occasion;
    const CardList& _cards;
};
