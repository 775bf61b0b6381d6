#pragma once
#include "foundation/records/JSONSerializable.h"

#include <cstdint>
#include <memory>

class ServerCard;

// A card that a hero plays. Action, hero and effect share one record, into which the server's answer is read.
struct CardPlayRecord {
    int32_t HeroID = -1;
    int32_t TargetHeroID = -1;  // -1: the card aims at no hero
    std::shared_ptr<ServerCard> Card{};
    int32_t HeroPower = 0;  // the mana that the hero has left
    bool Instant = false;   // the card does not stay in play
    RecordList<ServerCard> Discards{};
};
using CardPlayPointer = std::shared_ptr<CardPlayRecord>;
