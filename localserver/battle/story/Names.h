#pragma once
#include "base/Json.h"

#include <vector>

struct BattleState;

// Whom levels name: one of their own, a hero, "first" of the company, "allies", "enemies" or "all" who fight.
namespace Names {

// Nobody for a name that is not there, or no longer.
std::vector<int> Find(const Json& names, const BattleState& now);
// An element as levels write it with ids in place of its names. Null if nobody is left who could say it: a
// hero who was left at home has no lines, nor has who has fallen, until he stands up when all is over. "last"
// names who has just fallen, and may still speak.
Json Resolve(Json element, const BattleState& now, bool isOver = false);

}  // namespace Names
