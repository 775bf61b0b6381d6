#pragma once
#include "state/Profile.h"

class Campaign;
class CardList;

// What a villager owns: heroes, a deck and a keep.
Profile ProfileOfVillager(int userID, const Campaign& campaign, const CardList& cards);
