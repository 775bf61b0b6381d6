#pragma once
#include "engine/data/OrderedMap.h"
#include "foundation/records/JSONSerializable.h"

// What everyone may see of a player: in his own profile, among clan members, in rankings and battles.
class ServerUser : public IJSONSerializableInt, public IJSONSerializable {
  public:
    ServerUser() = default;
    explicit ServerUser(const engine::Json& node);
    void SetID(int32_t id) override { UserID = id; }
    void UpdateFromJSON(const engine::Json& node, const JSONOptions& options = {}) override;

    // Rank and score in a timed event, -1 if the player has none. An empty `event` means the main ranking,
    // where 0 stands for no rank.
    int32_t GetRank(std::string_view event) const;
    int32_t GetRankShow(std::string_view event) const;
    int32_t GetScore(std::string_view event) const;
    void SetEventRankAndScore(std::string_view event, int32_t rank, int32_t rankShow, int32_t score);

    // For sorting: below 0 if `a` comes first.
    static int CompareByAlpha(const ServerUser& a, const ServerUser& b);
    static int CompareByLevel(const ServerUser& a, const ServerUser& b);
    static int CompareByLastOn(const ServerUser& a, const ServerUser& b);
    static int CompareByRank(const ServerUser& a, const ServerUser& b);  // by rank in the clan
    static int CompareByScore(const ServerUser& a, const ServerUser& b);

    int32_t UserID = 0;
    std::string Name{};
    std::string Portrait{}, DefenseLevelImage{};  // names of pictures
    int32_t ClanID = 0;                           // below 1: no clan
    std::string ClanName{}, ClanRank{};
    int32_t Rank = 0, RankShow = 0, Score = -1;
    int32_t Level = 1;
    int32_t LastOn = 10;  // how long ago, in steps that ServerRules::LastOnIntervalString names
    int32_t StatCompletion = 0, StatCompletionRank = 0, StatChallenges = 0;
    std::vector<int32_t> StatCardCount{}, StatGearCount{};
    engine::OrderedMap<std::string, int32_t> EventRank{}, EventRankShow{}, EventScore{};
    float CacheTime = 0;  // when ServerCache stored this record
};
