#pragma once
#include "base/Json.h"

struct Request;
struct World;

// What is drunk outside of battles.
namespace Potions {

// Heals a hero, or teaches him: "heroXP".
Json Drink(Request& request);
int ForInjuries(const World& world);  // the potion that gets a hero up at once; 0 without one

}  // namespace Potions
