#pragma once
#include "engine/data/EnumNames.h"
#include "foundation/records/JSONSerializable.h"
#include "foundation/time/Timer.h"

#include <glm/vec3.hpp>

class ChallengeMode;
class ServerCard;
class ServerQuestEvent;

// A place of the world map as it stands for this player. Values that rarely change may be missing in an
// update: they stay.
class ServerArea : public IJSONSerializable {
  public:
    enum class AreaType { Main, Side, Clan, Expedition };

    void UpdateFromJSON(const engine::Json& node, const JSONOptions& options = {}) override;
    void UpdatePillageTimer(const engine::Json& pillage);  // seconds by "a" and the area's id

    bool IsTimedSingleArea() const { return Type != AreaType::Clan && ExpireTimer; }
    int32_t RequiredLevel() const { return HasCompleted ? 0 : DifficultyLevel; }
    bool HasProperty(std::string_view name) const { return CustomProperties.contains(name); }
    std::string CompletedPercent() const;  // "66%"

    // The reward for completing all challenge modes, with its number of copies; or none.
    std::shared_ptr<ServerCard> ChallengeReward() const;
    // Copies of the catalogue's modes that tell whether they are completed here.
    RecordList<ChallengeMode> GetChallengeModes() const;
    std::shared_ptr<ChallengeMode> GetChallenge(int32_t index) const;  // or none
    int32_t GetCurrentChallengeIndex() const;                          // -1: none
    bool ChallengeCompleted(int32_t /*index*/) const { return false; }

    int32_t AreaID = 0, ParentAreaID = 0;
    int32_t ProgressOrder = 0;
    std::string Name{}, Description{}, StoryGoal{};
    AreaType Type = AreaType::Main;
    std::string Icon{};
    glm::vec3 Position{0};  // on the world map
    bool AllowDeckSelect = false;
    int32_t DeckSizeMin = 0, DeckSizeMinPerHero = 0;
    RecordList<ServerCard> Rewards{};
    bool HasPaid = false;  // the player has won them before, even if he begins the story anew
    std::string Relics{};
    std::shared_ptr<Timer> ExpireTimer{}, PillageTimer{};  // or none
    std::shared_ptr<ServerQuestEvent> RankingEvent{};      // or none
    std::vector<int32_t> ClassRewardIDs{};
    int32_t RequiredHeroID = 0;  // 0: none
    std::string RequiredHeroName{};
    std::shared_ptr<ServerCard> RequiredCards{};  // or none
    bool IsRequirementMet = false;
    bool HasAccess = false, HasStarted = false, HasCompleted = false, IsOngoing = false;
    int32_t DifficultyLevel = 0;
    int32_t LevelCount = 0;
    std::set<std::string, std::less<>> CustomProperties{};  // "gauntlet", "coming", "extrahard"
    int32_t CurrentLevelOrder = 0, CurrentCombatWon = 0;
    int32_t Explored = 0;
    int32_t LifeTotal = 0, ClanCost = 0;  // of a clan's area
    int32_t AttemptsDone = 0;
    int32_t AttemptsMax = -1, CostToEnterGems = -1;          // -1: no limit, no cost
    engine::OrderedMap<std::string, bool> ChallengeModes{};  // by id: completed
    int32_t ChallengeCompletedCount = 0;
    std::string CurrentChallengeMode{};
    RefreshTimer Refresh{};
    bool New = false;  // just unlocked

  private:
    void ReadRewards(const engine::Json& rewards);
    void ReadRequirements(const engine::Json& node);
    void ReadChallengeModes(const engine::Json& modes);
    void ReadTimers(const engine::Json& node);

    int32_t _challengeRewardID = 0, _challengeRewardNumber = 0;
    std::shared_ptr<ServerCard> _challengeRewardCard{};
};
ENUM_NAMES(ServerArea::AreaType, Main, Side, Clan, Expedition)
