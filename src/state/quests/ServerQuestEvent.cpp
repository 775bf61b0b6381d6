/*
 * Reads a timed event from the server's JSON and works out which reward tier belongs to a rank or
 * comes next. UpdateFromJSON merges a partial record into what is known and puts completed extra
 * goals into a queue, which the owner empties with GetAndResetCompletedQuests. Tiers are stored by
 * their worst rank alone, so the best rank of a tier is derived from the tier before it.
 */
#include "state/quests/ServerQuestEvent.h"

#include "foundation/text/Util.h"
#include "state/cards/ShownRewards.h"
#include "state/quests/ServerQuest.h"
#include "state/upward/Records.h"

#include <algorithm>

namespace {

constexpr float FullLength = 86400;  // length of the timer, in seconds; nothing shows it

ServerQuestEvent::RewardTable ReadTable(const engine::Json& node) {
    ServerQuestEvent::RewardTable table;
    for (const auto& [key, rewards] : node.Members())
        engine::Guard("the rewards of a tier", [&, &key = key, &rewards = rewards] {
            table.Set(Util::ToInt(key), ReadShownRewards(rewards));
        });
    return table;
}

RecordList<ServerQuest> ReadGoals(TextRecordTable<ServerQuest>& goals, const engine::Json& node,
                                  ServerQuest::QuestType type) {
    RecordList<ServerQuest> updated;
    engine::Guard("the goals of an event",
                  [&] { updated = JSONSerializable::UpdateFromJSON_String(goals, node); });
    // The type is not in the server's record, so it is set after each reading.
    for (const auto& goal : updated) goal->Type = type;
    return updated;
}

// The lookups below search by order, which a std::set gives whatever the order of the table.
std::set<int32_t> SortedKeys(const ServerQuestEvent::RewardTable& table) {
    std::set<int32_t> keys;
    for (const auto& [key, rewards] : table) keys.insert(key);
    return keys;
}

}  // namespace

// ---- reading the server's record ----

void ServerQuestEvent::UpdateFromJSON(const engine::Json& node, const JSONOptions&) {
    using enum ServerQuest::QuestType;
    const auto readText = [&](const char* key, std::string& field) {
        if (node.Has(key)) field = node[key].TextOr("");
    };
    // The queue holds the goals of one update only: what was not fetched before the next one is
    // dropped.
    _completedQuests.clear();
    readText("ID", ID);
    if (node.Has("a")) Active = node["a"].Int() == 1;
    readText("n", Name);
    readText("d", Description);
    readText("s", Scope);
    readText("mss", MilestoneScope);
    ReadRanking(node);
    ReadTimes(node);
    ReadGoals(MainQuests, node["mo"], EventMain);
    if (node.Has("rrw")) ReadRewardsExternal(node["rrw"]);
    if (node.Has("ms")) Milestones = ReadTable(node["ms"]);
    if (node.Has("mrr")) MaxRewardRank = node["mrr"].Int();
    // A completed goal leaves ExtraQuests and goes on as a copy. This comes before the goals under
    // "new" are read, so that a new goal with the same ID is not removed.
    for (const auto& goal : ReadGoals(ExtraQuests, node["eo"], EventExtra)) {
        if (!goal->CompletedInLastUpdate) continue;
        _completedQuests.push_back(goal->Clone());
        ExtraQuests.Remove(goal->ID);
    }
    if (node.Has("tr")) TopRanks = node["tr"];
    ReadGoals(ExtraQuests, node["new"]["eo"], EventExtra);
    if (Records::Instance && node.Has("rw")) Records::Instance->HandOnRewards(node["rw"]);
    if (node.Has("sr")) ShowRanks = node["sr"].Int() == 1;
}

void ServerQuestEvent::ReadRanking(const engine::Json& node) {
    if (const int32_t score = node["sc"].Int(); score > 0) ScoreTotal = score;
    if (const int32_t score = node["usc"].Int(); score > 0) ScoreUser = score;
    // The server counts places from 0 and Rank from 1, so "r" 3 becomes 4. INT32_MAX is refused
    // because adding 1 would overflow.
    if (const int32_t place = node["r"].Int(); node.Has("r") && place >= 0 && place < INT32_MAX)
        Rank = place + 1;
    const int32_t shown = node["rs"].Int();
    // "rs" is taken as it is, without adding 1. If it is missing or negative, Rank is shown.
    RankShow = node.Has("rs") && shown >= 0 ? shown : Rank;
    if (node["urw"].Int() == 1) HasUserReward = true;
}

void ServerQuestEvent::ReadTimes(const engine::Json& node) {
    if (const int64_t start = node["st"].Long(); start > 0) StartTime = Util::FromEpoch(start);
    // The seconds left, "dl", win over the end time "t", which is read only if no time is left or
    // given there.
    if (const float left = node["dl"].Float(); left > 0)
        Deadline->StartTimer(FullLength, left);  // in place: other records share this timer
    else if (node.Has("t"))
        Deadline = std::make_shared<Timer>(Timer::Until(Util::FromEpoch(node["t"].Long())));
}

std::deque<std::shared_ptr<ServerQuest>> ServerQuestEvent::GetAndResetCompletedQuests() {
    return std::exchange(_completedQuests, {});
}

// ---- rewards ----

void ServerQuestEvent::ReadRewardsExternal(const engine::Json& rewards) {
    Rewards = ReadTable(rewards);
    RefreshRewardLabels();
}

void ServerQuestEvent::RefreshRewardLabels() {
    RewardLabels.Clear();
    // 64 bits, so that adding 1 to the largest key cannot overflow. The keys 1, 3 and 10 give the
    // labels "1", "2-3" and "4-10".
    int64_t best = 1;
    for (const auto& [worst, rewards] : Rewards) {
        std::string label = std::to_string(worst);
        if (best < worst) label = std::to_string(best) + "-" + label;
        RewardLabels.Set(worst, label);
        best = int64_t(worst) + 1;
    }
}

std::string ServerQuestEvent::GetCurrentRewardTier(int32_t rank) const {
    if (rank <= 0) return "-";
    // Empty until a tier has been passed, so the first tier is named by its worst rank alone. With
    // the keys 1, 3 and 10, rank 5 gives "#4-10" and rank 11 gives "-".
    std::optional<int64_t> best;
    for (const auto& [worst, rewards] : Rewards) {
        if (worst >= rank)
            return "#" + (best && best != worst ? std::to_string(*best) + "-" : "") + Util::ToGUI(worst);
        best = int64_t(worst) + 1;
    }
    return "-";
}

std::string ServerQuestEvent::GetNextRewardTier(int32_t rank) const {
    const std::set<int32_t> keys = SortedKeys(Rewards);
    // A player without a rank starts behind the last tier, so the lowest tier is his next one.
    // With the keys 1, 3 and 10, rank 5 finds 10, steps back to 3 and then to 1, and returns
    // "2-3".
    auto above = rank == -1 ? keys.end() : keys.lower_bound(rank);
    // Holds for an empty table too, where begin and end are the same.
    if (above == keys.begin()) return "-";
    const int32_t worst = *--above;
    if (above == keys.begin()) return Util::ToGUI(worst);
    const int32_t best = *--above + 1;
    return (best != worst ? Util::ToGUI(best) + "-" : "") + Util::ToGUI(worst);
}

int32_t ServerQuestEvent::GetCurrentReward(int32_t rank) const {
    const std::set<int32_t> keys = SortedKeys(Rewards);
    const auto tier = keys.lower_bound(rank);
    // With the keys 1, 3 and 10, rank 5 returns 10 and rank 11 returns 0.
    return rank < 1 || tier == keys.end() ? 0 : *tier;
}

int32_t ServerQuestEvent::GetNextReward(int32_t rank) const {
    const std::set<int32_t> keys = SortedKeys(Rewards);
    const auto tier = rank < 1 ? keys.end() : keys.lower_bound(rank);
    // Rank 5 finds 10 and returns 3; a rank below 1 or behind all tiers returns the last key, and
    // one in the best tier returns 0.
    return tier == keys.begin() ? 0 : *std::prev(tier);
}

int32_t ServerQuestEvent::GetNextMilestoneKey(int32_t score) const {
    const std::set<int32_t> keys = SortedKeys(Milestones);
    // A score equal to a key has reached it: with milestones at 100 and 500, a score of 100
    // returns 500.
    const auto next = keys.upper_bound(score);
    return next == keys.end() ? 0 : *next;
}
