#pragma once
#include "battle/rules/Card.h"
#include "battle/rules/Step.h"
#include "battle/rules/Tile.h"
#include "battle/rules/Unit.h"

#include <string>
#include <vector>

struct Hit {
    int Target = 0;
    int Damage = 0;  // the life that the target loses
    bool IsCritical = false, IsDeflected = false;
    Element Kind = Element::None;
    char Outcome = ' ';  // as in Stats::Elements; ' ' without an effect of the element
    int More = 0;        // the damage that 'w' has added
};

struct Attack {
    int By = 0;
    bool IsShot = false;
    Tile At{};
    // The sum of the attacker's damage, the card's and the dice, before a critical hit or the target's values
    // change it.
    int Damage = 0;
    std::vector<Hit> Hits{};
};

// Is told each visible event of a battle in its order, just before the event changes the battle. All changes
// until the next call belong to the event. Changes that no call describes are found by comparing the battle
// with an earlier copy.
class Witness {
  public:
    virtual ~Witness() = default;
    virtual void Moves(const Unit& /*unit*/, const std::string& /*steps*/, Tile /*to*/) {}
    virtual void Plays(const Unit& /*by*/, const Card& /*card*/, int /*target*/,
                       const std::vector<Card>& /*discards*/) {}
    virtual void Strikes(const Attack& /*attack*/) {}
    virtual void EndsTurn(Side /*side*/, const std::vector<Card>& /*discards*/) {}
    virtual void BeginsTurn(Side /*side*/) {}

    // Parts of one of the events above, or of a scene. A push to the unit's own tile: something has stopped
    // it.
    virtual void IsPushed(const Unit& /*unit*/, Tile /*to*/, bool /*jumps*/) {}
    virtual void IsHurt(const Unit& /*unit*/, int /*damage*/, Element /*kind*/) {}
    virtual void Triggers(const Card& /*card*/) {}
    // The unit had no life left, but a card has kept it from falling.
    virtual void Stays(const Unit& /*unit*/) {}
};
