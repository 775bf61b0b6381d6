#pragma once
#include "battle/rules/Order.h"

#include <optional>

class Battle;
struct Unit;

// A card or potion that helps the unit's own side enough for its cost: it heals a unit that needs it, draws
// cards, gives power, or adds armor beside an enemy.
std::optional<Order> Help(const Battle& battle, const Unit& by);
