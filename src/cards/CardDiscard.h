#pragma once
#include "foundation/records/JSONSerializable.h"

#include <cstdint>

class ServerCard;

// Cards that somebody in the battle discards.
struct CardDiscard {
    int32_t UserID = 0;  // whose they are
    RecordList<ServerCard> Which{};
    bool IsTurnReplay = false;  // seen again, from a turn that is over
    bool ShatterBlue = false;   // into the deck
};
