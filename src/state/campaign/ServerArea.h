#pragma once
#include "engine/data/EnumNames.h"
#include "foundation/records/JSONSerializable.h"
#include "foundation/time/Timer.h"

#include <glm/vec3.hpp>

class ChallengeMode;
class ServerCard;
class ServerQuestEvent;

// A place of the world map as it stands for this player. An update may leave out values that rarely change:
// these stay as they were.
class ServerArea : public IJSONSerializable {
  public:
    enum class AreaType { Main, Side, Clan, Expedition };

    void UpdateFromJSON(const engine::Json& node, const JSONOptions& options = {}) override;
    void UpdatePillageTimer(const engine::Json& pillage);  // `pillage`: seconds, under keys such as "a12"

    bool IsTimedSingleArea() const { return Type != AreaType::Clan && ExpireTimer; }
    int32_t RequiredLevel() const { return HasCompleted ? 0 : DifficultyLevel; }
    bool HasProperty(std::string_view name) const { return CustomProperties.contains(name); }
    std::string CompletedPercent() const;  // "66%"

    // The reward for completing all challenge modes, with its number of copies. May be null.
    std::shared_ptr<ServerCard> ChallengeReward() const;
    // The area's challenge modes: copies from ServerRules that say whether the player has completed the mode
    // in this area.
    RecordList<ChallengeMode> GetChallengeModes() const;
    std::shared_ptr<ChallengeMode> GetChallenge(int32_t index) const;  // may be null
    int32_t GetCurrentChallengeIndex() const;                          // -1 without a challenge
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
    bool HasPaid = false;  // the player has already won `Rewards`, maybe in an earlier run of the story
    std::string Relics{};
    std::shared_ptr<Timer> ExpireTimer{}, PillageTimer{};  // may be null
    std::shared_ptr<ServerQuestEvent> RankingEvent{};      // null without a ranking
    std::vector<int32_t> ClassRewardIDs{};
    int32_t RequiredHeroID = 0;  // 0: any hero
    std::string RequiredHeroName{};
    std::shared_ptr<ServerCard> RequiredCards{};  // null: no cards are required
    bool IsRequirementMet = false;
    bool HasAccess = false, HasStarted = false, HasCompleted = false, IsOngoing = false;
    int32_t DifficultyLevel = 0;
    int32_t LevelCount = 0;
    std::set<std::string, std::less<>> CustomProperties{};  // "gauntlet", "coming", "extrahard"
    int32_t CurrentLevelOrder = 0, CurrentCombatWon = 0;
    int32_t Explored = 0;
    int32_t LifeTotal = 0, ClanCost = 0;  // only for areas of a clan
    int32_t AttemptsDone = 0;
    int32_t AttemptsMax = -1, CostToEnterGems = -1;          // -1: no limit, no cost
    engine::OrderedMap<std::string, bool> ChallengeModes{};  // whether each mode is completed, by its id
    int32_t ChallengeCompletedCount = 0;
    std::string CurrentChallengeMode{};
    RefreshTimer Refresh{};
    bool New = false;  // the area has just been unlocked

  private:
    void ReadRewards(const engine::Json& rewards);
    void ReadRequirements(const engine::Json& node);
    void ReadChallengeModes(const engine::Json& modes);
    void ReadTimers(const engine::Json& node);

    int32_t _challengeRewardID = 0, _challengeRewardNumber = 0;
    std::shared_ptr<ServerCard> _challengeRewardCard{};
};
ENUM_NAMES(ServerArea::AreaType, Main, Side, Clan, Expedition)
