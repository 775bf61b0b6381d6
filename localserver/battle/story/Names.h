#pragma once
#include "base/Json.h"

#include <vector>

struct BattleState;

// Whom levels name: one of their own, a hero, "first" of the company, "allies", "enemies" or "all" who fight.
namespace Names {

// Nobody for a name that is not there, or no longer.
std::vector<int> Find(const Json& names, const BattleState& now);
// An element as levels write it with ids in place of its names. Null if nobody is left who could say it: a
// hero who was left at home has no lines, nor has one who has fallen, until all stand up when it is over.
// "last" names the one who has just fallen, and may still speak.
Json Resolve(Json element, const BattleState& now, bool isOver = false);

}  // namespace Names
