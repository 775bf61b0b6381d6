#pragma once
#include "foundation/records/JSONSerializable.h"
#include "foundation/time/Timer.h"

#include <deque>

class ServerCard;
class ServerQuest;

// A competition for a limited time: goals give points, points a rank, and the rank a reward at the end. The
// rankings of the war and of single areas are such events too.
class ServerQuestEvent : public IJSONSerializable {
  public:
    // Rewards by tier: the key is its worst rank, the best tier first. In `Milestones` it is the score to
    // reach.
    using RewardTable = engine::OrderedMap<int32_t, RecordList<ServerCard>>;

    void UpdateFromJSON(const engine::Json& node, const JSONOptions& options = {}) override;
    void ReadRewardsExternal(const engine::Json& rewards);
    void RefreshRewardLabels();
    std::deque<std::shared_ptr<ServerQuest>> GetAndResetCompletedQuests();

    // The score that counts toward the milestones.
    int32_t RealScore() const {
        return Scope == "clan" && MilestoneScope == "single" ? ScoreUser : ScoreTotal;
    }
    bool ShowResult() const { return ShowRanks; }

    // The tier that holds a rank, "#4-10", and the one above it, "4-10"; "-" when there is none.
    std::string GetCurrentRewardTier(int32_t rank) const;
    std::string GetNextRewardTier(int32_t rank) const;
    // These return keys of Rewards and Milestones; 0 if there is none.
    int32_t GetCurrentReward(int32_t rank) const;
    int32_t GetNextReward(int32_t rank) const;
    int32_t GetNextMilestoneKey(int32_t score) const;

    std::string ID{}, Name{}, Description{};
    std::string Scope{};                   // who is ranked: "user" or "clan"
    std::string MilestoneScope = "total";  // "single": even in a clan only the player's own score counts
    std::string Type = "event";            // or "war", "gauntlet"
    bool ShowRanks = true;
    bool Active = false;
    bool Viewed = false;  // the player has seen how it ended
    engine::Clock::Ticks StartTime = 0;
    std::shared_ptr<Timer> Deadline = std::make_shared<Timer>();
    int32_t ScoreTotal = 0, ScoreUser = 0;
    int32_t Rank = -1, RankShow = -1;  // 1 is best, -1 not ranked
    bool HasUserReward = false;
    int32_t MaxRewardRank = -1;
    engine::Json TopRanks{};
    TextRecordTable<ServerQuest> MainQuests{}, ExtraQuests{};
    RewardTable Rewards{};
    engine::OrderedMap<int32_t, std::string> RewardLabels{};  // the ranks of each tier, such as "4-10"
    RewardTable Milestones{};

  private:
    void ReadRanking(const engine::Json& node);
    void ReadTimes(const engine::Json& node);

    std::deque<std::shared_ptr<ServerQuest>> _completedQuests{};
};

template <>
struct JSONTraits<ServerQuestEvent> : PlainTraits {
    static constexpr const char* FieldForNew = "n";
};
