/*
 * Feeds JSON to ServerQuestEvent and checks what the event derives from it: reward tiers by rank,
 * milestones by score, the deadline and the completed goals. Tiers are read through
 * ReadRewardsExternal, everything else through UpdateFromJSON. Several tests update one event
 * twice, because the result depends on what the first update left behind.
 */
#include "state/cards/ServerCard.h"
#include "state/quests/ServerQuest.h"
#include "state/quests/ServerQuestEvent.h"
#include "support/ExpectedLog.h"

#include <gtest/gtest.h>

namespace {

void Read(ServerQuestEvent& event, const std::string& entry) {
    event.UpdateFromJSON(engine::Json::Parse(entry));
}

// An event with tiers of rewards that end with these ranks.
ServerQuestEvent WithTiers(std::initializer_list<int> worstRanks) {
    ServerQuestEvent event;
    std::string table;
    // {1, 2} becomes {"1":[],"2":[]}: a tier's key is its worst rank.
    for (const int rank : worstRanks)
        table += (table.empty() ? "\"" : ",\"") + std::to_string(rank) + "\":[]";
    event.ReadRewardsExternal(engine::Json::Parse("{" + table + "}"));
    return event;
}

TEST(Events, ARankHasItsTierAndTheNextOne) {
    const ServerQuestEvent small = WithTiers({1, 2, 3, 10, 50}), large = WithTiers({100, 2000});
    // Rank 5 lies between the ends 3 and 10, so its tier is "#4-10" and its reward key 10. "Next"
    // is the better tier before it, here "3". A rank behind the last tier, such as 51, has no
    // tier, and its next one is the last.
    const struct {
        const ServerQuestEvent& Event;
        int Rank;
        const char *Tier, *Next;
        int Reward, NextReward;
    } cases[] = {
        {small, 1, "#1", "-", 1, 0},      {small, 3, "#3", "2", 3, 2},
        {small, 5, "#4-10", "3", 10, 3},  {small, 20, "#11-50", "4-10", 50, 10},
        {small, 51, "-", "11-50", 0, 50}, {small, 0, "-", "-", 0, 50},
        {small, -1, "-", "11-50", 0, 50}, {large, 1500, "#101-2.000", "100", 2000, 100},
        {large, 7, "#100", "-", 100, 0},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(c.Event.GetCurrentRewardTier(c.Rank), c.Tier) << c.Rank;
        EXPECT_EQ(c.Event.GetNextRewardTier(c.Rank), c.Next) << c.Rank;
        EXPECT_EQ(c.Event.GetCurrentReward(c.Rank), c.Reward) << c.Rank;
        EXPECT_EQ(c.Event.GetNextReward(c.Rank), c.NextReward) << c.Rank;
    }
    EXPECT_EQ(small.RewardLabels.Get(3), "3");
    EXPECT_EQ(small.RewardLabels.Get(10), "4-10");
    EXPECT_EQ(ServerQuestEvent().GetNextReward(0), 0);
}

TEST(Events, TheNextMilestoneLiesAboveTheScore) {
    ExpectedLog::AllowExceptions(1);
    ServerQuestEvent event;
    Read(event, R"({"ms":{"500":[],"100":[{"t":"gold","v":5},{"t":"luck"},{"t":"hero","d":{"n":"Mira"}}],
                          "many":[],"1000":[]}})");
    // A score equal to a milestone has passed it, so 100 leads to 500; behind the last one the key
    // is 0.
    for (const auto& [score, next] : {std::pair(99, 100), {100, 500}, {1000, 0}})
        EXPECT_EQ(event.GetNextMilestoneKey(score), next);
    EXPECT_EQ(event.Milestones.size(), 3u);
    EXPECT_EQ(event.Milestones.Get(100).size(), 2u);
}

TEST(Events, ValuesThatAnUpdateLeavesOutStayExceptTheShownRank) {
    ServerQuestEvent event;
    Read(event,
         R"({"ID":"e1","n":"Hunt","a":1,"s":"clan","mss":"single","sc":40,"usc":7,"r":0,"rs":3,"st":100})");
    EXPECT_EQ(event.Rank, 1);
    EXPECT_EQ(event.RankShow, 3);
    EXPECT_EQ(event.RealScore(), 7);
    Read(event, R"({"ID":"e1","sc":0})");
    EXPECT_TRUE(event.Active);
    // A score of 0 does not replace the 40 from the first update.
    EXPECT_EQ(event.ScoreTotal, 40);
    EXPECT_EQ(event.Rank, 1);
    // Without "rs" the shown rank goes back to the rank itself.
    EXPECT_EQ(event.RankShow, 1);
    EXPECT_EQ(event.StartTime, engine::Clock::UnixEpoch + 100 * engine::Clock::TicksPerSecond);
}

TEST(Events, ADurationRestartsTheSharedDeadlineAndADateReplacesIt) {
    ServerQuestEvent event;
    const std::shared_ptr<Timer> shared = event.Deadline;
    Read(event, R"({"dl":300,"t":5})");
    // Whoever holds the timer sees the new duration, because the same object is restarted.
    EXPECT_EQ(event.Deadline, shared);
    EXPECT_NEAR(shared->Remaining(), 300, 1);
    Read(event, R"({"t":5})");
    EXPECT_NE(event.Deadline, shared);
    EXPECT_LT(event.Deadline->Remaining(), 0);
}

TEST(Events, OnlyCompletedExtraGoalsAreReportedAndRemoved) {
    ServerQuestEvent event;
    const std::string goals = R"([{"ID":"g","tx":"Win.","co":[%,1],"rw":["15"]}])";
    // Sends the same goal as main and as extra quest; the % becomes its progress out of 1.
    const auto both = [&](const char* completed) {
        std::string list = goals;
        list.replace(list.find('%'), 1, completed);
        Read(event, R"({"mo":)" + list + R"(,"eo":)" + list + "}");
    };
    both("0");
    EXPECT_EQ(event.ExtraQuests.Get("g")->RewardValue, "15");
    both("1");
    EXPECT_TRUE(event.MainQuests.Has("g"));
    EXPECT_TRUE(event.ExtraQuests.empty());
    EXPECT_EQ(event.GetAndResetCompletedQuests().size(), 1u);
    EXPECT_TRUE(event.GetAndResetCompletedQuests().empty());
}

}  // namespace
