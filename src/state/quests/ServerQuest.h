#pragma once
#include "engine/data/EnumNames.h"
#include "foundation/records/JSONSerializable.h"

#include <optional>

class ServerCard;
class VanePackage;

// A task with a reward: of the day, of the story, an achievement, or the goal of an event.
class ServerQuest : public IJSONSerializable {
  public:
    enum class QuestType { Daily, Story, Achievement, EventMain, EventExtra };

    // A short entry, without "tx", tells of progress only.
    void UpdateFromJSON(const engine::Json& node, const JSONOptions& options = {}) override;
    void CopyFrom(const ServerQuest& quest);
    std::shared_ptr<ServerQuest> Clone() const { return std::make_shared<ServerQuest>(*this); }

    // Takes the reward off the quest ahead of the server's answer; a refusal puts it back.
    void ClientClaim(VanePackage& package);
    void DoRollback();

    bool AllCompleted() const { return Completed == CompletionTiers; }
    bool HasPersonalCompleted() const;  // in a clan's event: the player himself has reached the goal

    std::string ID{}, Title{}, Text{};
    std::string Category{};  // of achievements: empty for the main ones, "gnt" for the gauntlet's
    QuestType Type = QuestType::Daily;
    int32_t Progress = 0;
    int32_t ProgressTarget = 0;  // below 0: there is no number to reach, and each success gives points
    int32_t Completed = 0, CompletionTiers = 0;
    std::vector<int32_t> MarkAreas{};  // areas that the quest marks on the world map
    std::shared_ptr<ServerCard> Reward{};
    std::string RewardValue{};  // points that an event's goal gives
    bool UnclaimedRewards = false;
    bool CompletedInLastUpdate = false;
    std::shared_ptr<ServerQuest> RollbackQuest{};

  private:
    void ReadFull(const engine::Json& node);

    bool _firstUpdate = true;
    std::optional<std::set<int32_t>> _usersCompleted{};
};
ENUM_NAMES(ServerQuest::QuestType, Daily, Story, Achievement, EventMain, EventExtra)
