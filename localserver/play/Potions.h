#pragma once
#include "base/Json.h"

struct Request;
struct World;

// Potions that are drunk outside of battles.
namespace Potions {

// The request "consume": the potion heals a hero, or gives him experience ("heroXP").
Json Drink(Request& request);
int ForInjuries(const World& world);  // the potion that heals a hero's wounds; 0 without one

}  // namespace Potions
