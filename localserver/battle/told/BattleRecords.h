#pragma once
#include "battle/rules/Battle.h"
#include "battle/story/Traveller.h"
#include "battle/told/Occasion.h"

#include <array>
#include <string>
#include <vector>

class CardList;

// The values of a unit that clients show, without its place.
struct Values {
    // The key of each number in an update. Records have them in the same order.
    static constexpr std::array Keys{"ml", "al", "ap", "po", "l",  "lm",  "p", "m", "s",
                                     "a",  "am", "r",  "re", "dm", "dmi", "c", "pc"};

    static constexpr std::size_t Life = 4, Power = 6;

    std::array<int, Keys.size()> Numbers{};
    std::string Effects{}, Elements{};
};

// Prints units, cards and users of a battle in the form that clients read: mostly texts with fields between
// bars.
class BattleRecords {
  public:
    BattleRecords(const Battle& battle, const Occasion& occasion, const CardList& cards)
        : _battle(battle), _occasion(occasion), _cards(cards) {}

    Values ValuesOf(const Unit& unit) const;
    std::string Print(const Unit& unit) const;
    std::string Print(const Card& card) const;
    Json Print(const std::vector<Card>& cards) const;
    // A user, with the number of cards and potions that this side has.
    std::string PrintUser(Side side) const;
    // The same with the user's name, and how the battle has ended for this side.
    std::string PrintUser(Side side, Outcome outcome) const;
    // The player's potions of which none is left for this battle, even if he owns more.
    Json PrintSpent() const;
    static Json Print(const std::map<std::string, Zone>& ground);  // map objects by kind and name
    // An element of a scene, with the records of the cards that it names by their numbers.
    Json PrintShown(Json element) const;

    // The turns after which the card leaves play, by the card list.
    int ExpiresAfter(int card) const;
    // The effect that clients show when the card hits.
    std::string EffectOf(int card) const;

  private:
    std::string FigureOf(const Unit& unit) const;
    std::string PrintCounts(Side side) const;
    // The record of a card in an element. `card` is the card's number in the card list, the id of a copy, or
    // an object with such a number as "card" and the amount as "n".
    std::string PrintNamed(const Json& card, const Json& own = {}) const;
    Json PrintGoods(const Json& shop) const;
    Json PrintLoot(const Json& rewards) const;
    Json PrintFilling() const;

    const Battle& _battle;
    const Occasion& _occasion;
    const CardList& _cards;
};
