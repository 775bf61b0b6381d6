#pragma once
#include "base/Json.h"

struct World;

// What a test makes of a villager: the order "villager". His id is "id"; all else is as wanted.
//   name              what he is called, until the server ends
//   clan              the clan that he moves into, by its id; 0: none
//   clanName, text    the name of his clan; its message and description
//   line, channel     what he says, in the public channel when none is named
//   letter, to        what he writes, and to which player
//   times             how often he says or writes it
void ChangeVillager(World& world, const Json& wish);
