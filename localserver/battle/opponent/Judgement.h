#pragma once
#include "battle/rules/Order.h"

class Battle;

// The opponent: decides for the side whose turn it is. It knows only what a player sees, keeps to the same
// rules, and gives the same order in the same battle.
namespace Judgement {

// The next order, always an allowed one; the end of the turn when nothing is worth doing.
Order Next(const Battle& battle);

}  // namespace Judgement
