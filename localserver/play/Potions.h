#pragma once
#include "base/Json.h"

class CardList;
struct Request;

// What is drunk outside of battles.
namespace Potions {

// Heals a hero, or teaches him: "heroXP".
Json Drink(Request& request);
int ForInjuries(const CardList& cards);  // the potion that gets a hero up at once; 0 without one

}  // namespace Potions
