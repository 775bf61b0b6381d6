#pragma once
#include "base/Json.h"

struct World;

// The order "villager" of tests: changes the villager "id". All other keys are optional.
//   name              his new name, until the server ends
//   clan              the id of the clan that he moves into; 0: none
//   applies           the id of a clan to which he applies
//   clanName, text    the new name of his clan; its new message and description
//   line, channel     what he says in the chat; in the public channel when none is named
//   letter, to        what he writes, and to which player
//   times             how often he says or writes it
void ChangeVillager(World& world, const Json& wish);
