#pragma once
#include "foundation/records/JSONSerializable.h"

#include <cstdint>

class ServerCard;

// Cards that a player discards in a battle.
struct CardDiscard {
    int32_t UserID = 0;  // the player whose cards they are
    RecordList<ServerCard> Which{};
    bool IsTurnReplay = false;  // seen again, from a turn that is over
    bool ShatterBlue = false;   // the cards go into the deck
};
