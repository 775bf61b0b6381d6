#pragma once
#include "foundation/records/JSONSerializable.h"

#include <cstdint>

class ServerCard;

// Cards that a player discards in a battle.
struct CardDiscard {
    int32_t UserID = 0;  // the player whose cards they are
    RecordList<ServerCard> Which{};
    bool IsTurnReplay = false;  // the discard is shown again, in a replay of a past turn
    bool ShatterBlue = false;   // the cards go into the deck
};
