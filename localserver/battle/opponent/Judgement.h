#pragma once
#include "battle/rules/Order.h"

class Battle;

// The opponent: decides for the side whose turn it is. It knows what a player sees, plays by the same rules,
// and leaves nothing to chance: the same battle gives the same order.
namespace Judgement {

// The next order, one that the battle allows. The end of the turn when nothing else is worth it.
Order Next(const Battle& battle);

}  // namespace Judgement
