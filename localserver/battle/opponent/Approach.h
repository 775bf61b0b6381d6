#pragma once
#include "battle/rules/Order.h"

#include <optional>

class Battle;
struct Unit;

// The walk of a unit that has nobody in reach: to the nearest enemy whom it can hurt. A unit that finds no
// way to any of them gets out of their archers' sight. None when it has walked already, or nothing is better.
std::optional<Order> Approach(const Battle& battle, const Unit& by);
