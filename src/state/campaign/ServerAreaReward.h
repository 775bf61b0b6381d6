/*
 * Holds the gold and XP of a battle and the XP of its heroes, filled at construction or by a later
 * UpdateFromJSON.
 */
#pragma once
#include "foundation/records/JSONSerializable.h"

class RewardXP;
class ServerCard;

// The rewards of a battle.
class ServerAreaReward {
  public:
    ServerAreaReward() = default;
    explicit ServerAreaReward(const engine::Json& reward) { UpdateFromJSON(reward); }
    void UpdateFromJSON(const engine::Json& reward);

    int32_t Gold = 0, XP = 0;
    RecordList<RewardXP> HeroXP{};
    RecordList<ServerCard> Cards{};
    bool Claimed = false;
};
