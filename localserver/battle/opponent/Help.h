#pragma once
#include "battle/rules/Order.h"

#include <optional>

class Battle;
struct Unit;

// A card or potion for the unit's own side that is worth its power now: it heals a unit that needs it, draws,
// gives power, or is armor beside an enemy.
std::optional<Order> Help(const Battle& battle, const Unit& by);
