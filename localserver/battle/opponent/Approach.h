#pragma once
#include "battle/rules/Order.h"

#include <optional>

class Battle;
struct Unit;

// The walk of a unit that has no target in reach: towards the nearest enemy whom it can hurt; if it can hurt
// none, towards the nearest of all. Without a way there it hides from their archers. None when the unit has
// moved or attacked already, or no place is better.
std::optional<Order> Approach(const Battle& battle, const Unit& by);
