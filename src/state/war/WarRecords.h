#pragma once
#include "engine/core/Clock.h"
#include "engine/data/EnumNames.h"
#include "foundation/records/JSONSerializable.h"

class ServerCard;
class Timer;

// One raid on the player's keep.
class ServerWarRaidInfo : public IJSONSerializable {
  public:
    enum class RaidType { Attack, Defense };

    void UpdateFromJSON(const engine::Json& node, const JSONOptions& options = {}) override;

    int32_t AttackUserID = 0;
    std::string AttackerName{};
    int32_t AttackerRank = 0, AttackerClanID = 0;
    std::string AttackerClanName{};
    int32_t Time = 0;     // server time, in seconds since 1970
    bool Win = false;     // the defence has held
    int32_t NewRank = 0;  // the player's rank after the raid
    int32_t ScoreMod = 0, Gold = 0;
    engine::Clock::Ticks RealTime = 0;
    bool New = false;
    RaidType Type = RaidType::Attack;
};
ENUM_NAMES(ServerWarRaidInfo::RaidType, Attack, Defense)

// The reward that a war card earns.
struct WarCardReward {
    explicit WarCardReward(const engine::Json& node);
    std::shared_ptr<ServerCard> RewardCard{};  // may be null
    int32_t RewardNumber = 0;
};
// What a card of some kind and rarity earns once it stands in the defence.
struct WarCardDefaultData : WarCardReward {
    explicit WarCardDefaultData(const engine::Json& node)
        : WarCardReward(node), RewardTime(node["at"].Int()) {}
    int32_t RewardTime;  // seconds
};
// What a card earns that stands in the defence, or has stood there.
struct WarCardTimerData : WarCardReward {
    explicit WarCardTimerData(const engine::Json& node);
    bool CanClaim() const;
    float RewardTimerRemaining = 0, RewardTimerTotal = 0;
    std::shared_ptr<Timer> RewardTimer{};  // may be null
    bool Claimed = false;
    std::shared_ptr<Timer> Again{};  // time until a claimed card earns again; null if unknown
};
