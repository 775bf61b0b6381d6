#pragma once
#include "battle/opponent/Prey.h"
#include "battle/rules/Aim.h"
#include "battle/rules/Order.h"

#include <map>
#include <optional>
#include <vector>

class Battle;

// What a unit can do to its enemies now: from every tile in its reach, bare-handed and with every card.
class Strikes {
  public:
    Strikes(const Battle& battle, const Unit& by);
    // The best of it, or the way to where it can be done.
    std::optional<Order> Best() const;
    // The best without a step.
    std::optional<Order> BestFromHere() const;

  private:
    struct Weapon {
        Aim Aims;
        Order Use{};
        bool IsShot = false;
        const CardRule* With = nullptr;
        double Worth = 0;                 // of the unit that is struck
        std::map<int, double> Against{};  // each enemy
    };
    struct Choice {
        double Worth = 0;
        std::optional<Order> First{};
    };

    bool IsAnybodyNear(const Stats& stats) const;
    int StepsToClosest() const;
    void Take(Order::Kind use, int card);
    void Compare(const Weapon& weapon, Tile from, double worth, Choice& best) const;
    int Beside(Tile tile) const;  // enemies

    const Battle& _battle;
    const Unit& _by;
    Prey _prey;
    int _closest = 0;  // so near is the enemy whom the unit prefers; 0 if it does not care
    std::vector<Weapon> _weapons{};
};
