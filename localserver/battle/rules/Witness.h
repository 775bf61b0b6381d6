#pragma once
#include "battle/rules/Card.h"
#include "battle/rules/Step.h"
#include "battle/rules/Tile.h"
#include "battle/rules/Unit.h"

#include <string>
#include <vector>

struct Hit {
    int Target = 0;
    int Damage = 0;  // what it takes of the unit's life
    bool IsCritical = false, IsDeflected = false;
    Element Kind = Element::None;
    char Outcome = ' ';  // 'i', 'p', 'w' when the element has mattered
    int More = 0;        // of a 'w'
};

struct Attack {
    int By = 0;
    bool IsShot = false;
    Tile At{};
    int Damage = 0;  // before armor
    std::vector<Hit> Hits{};
};

// Hears what is to be seen, in its order. Each call comes when it is decided and nothing of it has changed
// the battle yet; all that changes from then on to the next call belongs to it. What changes without a call
// is found by comparing the battle with what was known of it.
class Witness {
  public:
    virtual ~Witness() = default;
    virtual void Moves(const Unit& /*unit*/, const std::string& /*steps*/, Tile /*to*/) {}
    virtual void Plays(const Unit& /*by*/, const Card& /*card*/, int /*target*/,
                       const std::vector<Card>& /*discards*/) {}
    virtual void Strikes(const Attack& /*attack*/) {}
    virtual void EndsTurn(Side /*side*/, const std::vector<Card>& /*discards*/) {}
    virtual void BeginsTurn(Side /*side*/) {}

    // Parts of one of the above, or of a scene.
    // To where he stands: something has stopped him.
    virtual void IsPushed(const Unit& /*unit*/, Tile /*to*/, bool /*jumps*/) {}
    virtual void IsHurt(const Unit& /*unit*/, int /*damage*/, Element /*kind*/) {}
    virtual void Triggers(const Card& /*card*/) {}
    // A card has kept the unit from falling under the last blow.
    virtual void Stays(const Unit& /*unit*/) {}
};
