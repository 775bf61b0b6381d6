#pragma once
#include "base/Json.h"

struct Request;

// What is drunk outside of battles.
namespace Potions {

// Heals a hero, or teaches him: "heroXP".
Json Drink(Request& request);

}  // namespace Potions
