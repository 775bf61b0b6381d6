#pragma once
#include "base/Json.h"

#include <vector>

struct BattleState;

// The units that a name in a level means: one unit, a hero, "first" (the player's first hero), "allies",
// "enemies" or "all" who fight.
namespace Names {

// Ids of the units; none for a unit that has not come or is gone.
std::vector<int> Find(const Json& names, const BattleState& now);
// Replaces the names in an element by ids, and removes the lines of units that are not there, such as heroes
// who stayed at home. Until the battle is over, the lines of fallen units are removed, too, except for the
// unit named by "last", which has just fallen. Null if none of the named units is left.
Json Resolve(Json element, const BattleState& now, bool isOver = false);

}  // namespace Names
