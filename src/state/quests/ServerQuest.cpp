/*
 * Reads a quest from the server's JSON, notes whether this update has completed a further tier,
 * and lets the client claim a reward ahead of the answer. ClientClaim keeps a copy in
 * RollbackQuest; DoRollback takes the reward back from it, while a full record from the server
 * discards it.
 */
#include "state/quests/ServerQuest.h"

#include "net/session/VaneNetwork.h"
#include "state/cards/ServerCard.h"

void ServerQuest::UpdateFromJSON(const engine::Json& node, const JSONOptions&) {
    // Both values are taken before ReadFull, which overwrites Completed and clears RollbackQuest.
    const int32_t completedBefore = Completed;
    const bool wasClaimed = RollbackQuest != nullptr;
    CompletedInLastUpdate = false;
    ID = node["ID"].TextOr("");
    Progress = node["p"].Int();
    if (node.Has("uo")) {
        // The new list replaces the old one. Until a record has brought "uo", HasPersonalCompleted
        // returns false.
        _usersCompleted.emplace();
        for (const engine::Json& user : node["uo"].Elements()) _usersCompleted->insert(user.Int());
    }
    if (node.Has("tx"))
        ReadFull(node);
    else if (AllCompleted())
        MarkAreas.clear();
    // Quests that were completed before the client started are not announced, nor is one that begins anew or
    // whose reward the player has just claimed.
    if (!std::exchange(_firstUpdate, false))
        CompletedInLastUpdate = Completed > completedBefore && !wasClaimed;
}

void ServerQuest::ReadFull(const engine::Json& node) {
    RollbackQuest = nullptr;  // the new record contains the reward, so no refusal has to put it back
    Text = node["tx"].TextOr("");
    Title = node["tt"].TextOr("");
    if (node.Has("cat")) Category = node["cat"].TextOr("");
    ProgressTarget = node["t"].Int();
    Completed = node["co"][0].Int();
    CompletionTiers = node["co"][1].Int();
    UnclaimedRewards = node["cl"].Int() > 0;
    const engine::Json reward = node["rw"];
    // A reward with "t" is made into a card; otherwise the first element of "rw" is kept as text.
    if (reward.Has("t")) {
        Reward = ServerCard::CreateCardFromReward(reward);
    } else {
        Reward = nullptr;
        RewardValue = reward[0].TextOr("");
    }
    MarkAreas.clear();
    // A quest with all tiers done marks no areas on the map.
    if (AllCompleted()) return;
    for (const engine::Json& area : node["a"].Elements()) MarkAreas.push_back(area.Int());
}

// Leaves out the state of updates and claims, such as RollbackQuest and the users who have
// completed it; Clone copies these too.
void ServerQuest::CopyFrom(const ServerQuest& quest) {
    ID = quest.ID;
    Title = quest.Title;
    Text = quest.Text;
    Category = quest.Category;
    Type = quest.Type;
    Progress = quest.Progress;
    ProgressTarget = quest.ProgressTarget;
    Completed = quest.Completed;
    CompletionTiers = quest.CompletionTiers;
    MarkAreas = quest.MarkAreas;
    Reward = quest.Reward;
    RewardValue = quest.RewardValue;
    UnclaimedRewards = quest.UnclaimedRewards;
}

void ServerQuest::ClientClaim(VanePackage&) {
    RollbackQuest = std::make_shared<ServerQuest>();
    RollbackQuest->CopyFrom(*this);
    Reward = nullptr;
    UnclaimedRewards = false;
}

void ServerQuest::DoRollback() {
    // Emptying RollbackQuest here makes a second call do nothing.
    const auto before = std::exchange(RollbackQuest, nullptr);
    if (!before) return;
    Reward = before->Reward;
    UnclaimedRewards = before->UnclaimedRewards;
}

bool ServerQuest::HasPersonalCompleted() const {
    return _usersCompleted && _usersCompleted->contains(VaneNetwork::GetUserID());
}
