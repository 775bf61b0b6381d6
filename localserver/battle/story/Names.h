#pragma once
#include "base/Json.h"

#include <vector>

struct BattleState;

// The units that a name in a level means: one unit, a hero, "first" (the player's first hero), "allies",
// "enemies" or "all" who fight.
namespace Names {

// Ids of the units; none for a unit that has not come or is gone.
std::vector<int> Find(const Json& names, const BattleState& now);
// Replaces the names in an element by ids. Null if none of its speakers is there: heroes who stayed at home
// have no lines. Fallen ones have none until the battle is over, except the unit that has just fallen, which
// "last" names.
Json Resolve(Json element, const BattleState& now, bool isOver = false);

}  // namespace Names
