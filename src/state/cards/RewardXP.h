#pragma once
#include "foundation/records/JSONSerializable.h"

class ServerCard;

// A hero's level before and after a battle, and the experience that he has gained in it.
class RewardXP {
  public:
    explicit RewardXP(const engine::Json& node) { UpdateFromJSON(node); }
    void UpdateFromJSON(const engine::Json& node);

    int32_t HeroID = 0, GameHeroID = 0;  // GameHeroID: the hero's unit in the battle
    int32_t LevelOld = 0, Level = 0;
    int32_t XPOld = 0, XP = 0, BonusXP = 0;  // XPOld: before the battle; the other two were gained in it
    int32_t RenownOld = 0, Renown = 0;
    int32_t RenownXPOld = 0, RenownXP = 0;
    int32_t Injury = 0;
    RecordList<ServerCard> levelUpCards{};
};
