#pragma once
#include "state/Profile.h"

struct World;

// What a villager owns: heroes, a deck and a keep.
Profile ProfileOfVillager(int userID, const World& world);
