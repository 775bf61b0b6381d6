#pragma once
#include "battle/rules/Order.h"

#include <optional>

class Battle;
struct Unit;

// The walk of somebody who has nobody in reach: to the nearest enemy whom he can hurt. Whoever finds no way
// to any of them gets out of their archers' sight. None when he has walked already, or nothing is better.
std::optional<Order> Approach(const Battle& battle, const Unit& by);
