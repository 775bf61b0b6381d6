#pragma once
#include "net/package/VanePackage.h"

#include <cstdint>

// Uses up a copy of the player's card, such as a potion. `hero`: who gets it, if the card is for a hero.
// `game` -1: outside of a battle. Calls neither function if the card cannot be used. Without `error`, a
// banner says why the server has refused.
void ConsumeConsumable(int32_t card, VanePackage::Function success, VanePackage::Function error = {},
                       int32_t hero = -1, int32_t game = -1);
