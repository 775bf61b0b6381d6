#pragma once
#include "battle/opponent/Prey.h"
#include "battle/rules/Aim.h"
#include "battle/rules/Order.h"

#include <map>
#include <optional>
#include <vector>

class Battle;

// The attacks that a unit can make now: from every tile in its reach, with its own attack and with every
// card.
class Strikes {
  public:
    Strikes(const Battle& battle, const Unit& by);
    // The next order for the best attack: the attack itself, or the move to the tile from which it can be
    // made.
    std::optional<Order> Best() const;
    // The best attack without a move.
    std::optional<Order> BestFromHere() const;

  private:
    struct Weapon {
        Aim Aims;
        Order Use{};
        bool IsShot = false;
        const CardRule* With = nullptr;
        double Worth = 0;                 // the value of the card's effects, less its cost
        std::map<int, double> Against{};  // the value of hitting each enemy, by id
    };
    struct Choice {
        double Worth = 0;
        std::optional<Order> First{};
    };

    bool IsAnybodyNear(const Stats& stats) const;
    int StepsToClosest() const;
    void Take(Order::Kind use, int card);
    void Compare(const Weapon& weapon, Tile from, double worth, Choice& best) const;
    int Beside(Tile tile) const;  // the number of enemies beside the tile

    const Battle& _battle;
    const Unit& _by;
    Prey _prey;
    int _closest = 0;  // steps to the closest enemy, whom the unit prefers; 0 if it has no preference
    std::vector<Weapon> _weapons{};
};
