/*
 * Gives areas and battle rewards the records a server would send and checks what they make of
 * them. Within a test the same object usually reads several records in a row, because the main
 * question is which values survive when a later record leaves them out. Timers are compared by
 * their remaining seconds, with a tolerance of one second for the time the test takes.
 */
#include "state/campaign/ServerArea.h"
#include "state/campaign/ServerAreaReward.h"
#include "state/cards/HeroCard.h"
#include "state/cards/RewardXP.h"
#include "state/quests/ServerQuestEvent.h"
#include "support/CardTexts.h"
#include "support/ExpectedLog.h"

#include <gtest/gtest.h>

namespace {

class AreaTest : public testing::Test {
  protected:
    // The fields follow a comma, so they must not be empty and must not begin with one.
    void Read(const std::string& fields) {
        Area.UpdateFromJSON(
            engine::Json::Parse(R"({"ID":3,"name":"Old Road","type":"MAIN",)" + fields + "}"));
    }
    ServerArea Area{};
};

TEST_F(AreaTest, SomeValuesStayWhenAnUpdateLeavesThemOut) {
    Read(
        R"("pos":"400,-250","cp":" gauntlet , coming","xpt":600,"plgt":60,"rhID":11,"rhN":"Mira","sg":"Find him.",
            "dszm":{"t":30,"h":10},"entry":{"attempts":[1,3],"gemcost":20},"cpl":1,"lvl":4,"xpl":5)");
    // Positions come in hundredths and lie on the ground: 400 and -250 become x 4 and z -2.5, with
    // y at 0.
    EXPECT_EQ(Area.Position, glm::vec3(4, 0, -2.5f));
    EXPECT_TRUE(Area.IsTimedSingleArea());
    // The level of 4 is not required here. The last record below has the same lvl without cpl and
    // xpl, and there it is.
    EXPECT_EQ(Area.RequiredLevel(), 0);
    EXPECT_NEAR(Area.PillageTimer->Remaining(), 60, 1);
    EXPECT_EQ(Area.AttemptsMax, 3);

    // The time limit, the hero, the goal, the deck size and the attempts made are left out here
    // and stay. Properties add up over both records, and the spaces around their names are gone.
    Read(R"("cp":"extrahard","lvl":4)");
    EXPECT_NEAR(Area.ExpireTimer->Remaining(), 600, 1);
    EXPECT_EQ(Area.RequiredHeroName, "Mira");
    EXPECT_EQ(Area.StoryGoal, "Find him.");
    EXPECT_EQ(Area.DeckSizeMinPerHero, 10);
    EXPECT_EQ(Area.AttemptsDone, 1);
    for (const char* property : {"gauntlet", "coming", "extrahard"})
        EXPECT_TRUE(Area.HasProperty(property)) << property;

    // These do not stay: a record without them ends the pillage and sets the limits back to -1,
    // which means none.
    EXPECT_FALSE(Area.PillageTimer);
    EXPECT_EQ(Area.AttemptsMax, -1);
    EXPECT_EQ(Area.CostToEnterGems, -1);
    // The two halves of entry are independent. A record with one of them sets the other back to
    // -1.
    Read(R"("entry":{"gemcost":5})");
    EXPECT_EQ(Area.AttemptsMax, -1);
    EXPECT_EQ(Area.CostToEnterGems, 5);
    Read(R"("lvl":4,"entry":{"attempts":[0,2]})");
    EXPECT_EQ(Area.AttemptsMax, 2);
    EXPECT_EQ(Area.CostToEnterGems, -1);
    EXPECT_EQ(Area.Explored, 0);
    EXPECT_EQ(Area.RequiredLevel(), 4);
    // The keys are the letter a and the id of an area, so area 3 takes the 90 and ignores the 10
    // of area 4.
    Area.UpdatePillageTimer(engine::Json::Parse(R"({"a4":10,"a3":90})"));
    EXPECT_NEAR(Area.PillageTimer->Remaining(), 90, 1);
}

TEST_F(AreaTest, ABrokenPositionOrTypeLeavesTheOtherValues) {
    ExpectedLog::AllowExceptions(1);
    // Neither broken value may stop the reading, so the level after them still arrives.
    Area.UpdateFromJSON(engine::Json::Parse(R"({"ID":3,"type":"Swamp","pos":"here","lvl":4})"));
    EXPECT_EQ(Area.Type, ServerArea::AreaType::Main);
    EXPECT_EQ(Area.DifficultyLevel, 4);
}

TEST_F(AreaTest, TheRankingEndsWhenTheAreaCloses) {
    Read(R"("cp":"gauntlet","xpt":600,"rank":{"r":2,"dl":50})");
    EXPECT_EQ(Area.RankingEvent->Name, "Old Road");
    EXPECT_EQ(Area.RankingEvent->Type, "gauntlet");
    // The server counts ranks from zero: 2 is the third place.
    EXPECT_EQ(Area.RankingEvent->Rank, 3);
    Read(R"("xpt":900)");
    // The deadline is the timer of the area itself, not a copy, and the 50 seconds of the ranking
    // do not count. It has to follow when a later record gives the area a new time.
    EXPECT_EQ(Area.RankingEvent->Deadline, Area.ExpireTimer);
    ServerArea open;
    open.UpdateFromJSON(engine::Json::Parse(R"({"ID":4,"type":"Side","rank":{"dl":50}})"));
    // An area without an end of its own uses the deadline that the ranking brings.
    EXPECT_NEAR(open.RankingEvent->Deadline->Remaining(), 50, 1);
}

TEST_F(AreaTest, RewardsCountAsWonOnlyIfTheServerSaysSo) {
    // An amount of zero might look like a reward already taken, but had decides.
    Read(R"("rws":{"s":[{"t":"gold","v":5,"a":0}]})");
    EXPECT_FALSE(Area.HasPaid);
    Read(R"("rws":{"s":[],"had":1})");
    EXPECT_TRUE(Area.HasPaid);
}

TEST_F(AreaTest, RewardsAreSortedByType) {
    // Six rewards are sent in mixed order. The unknown one, luck, is dropped, and five remain.
    Read(std::string(R"("rws":{"c":[5,6],"s":[{"t":"pack","tt":"eq"},{"t":"card","d":")") + Bolt +
         R"("},{"t":"luck"},{"t":"gems","v":5},{"t":"hero","d":{"n":"Mira"}},{"t":"gold","v":50}]})");
    std::vector<ServerCard::CardType> types;
    for (const auto& card : Area.Rewards) types.push_back(card->Type);
    using enum DetailedCardType;
    // The extra parentheses keep the commas from splitting the arguments of the macro.
    EXPECT_EQ(types, (std::vector{Gold, Hero, Ability, Pack, Gems}));
    EXPECT_EQ(dynamic_cast<HeroCard&>(*Area.Rewards[1]).ShowAsLevel, HeroCard::ShowAs::Area);
    EXPECT_EQ(Area.ClassRewardIDs, (std::vector{5, 6}));
}

// Percents are cut, not rounded: 2 of 3 gives 66. No levels at all gives 0 instead of a division
// by zero. The last case needs 50000000 * 100 on the way, which is more than 32 bits can hold.
TEST_F(AreaTest, ProgressIsShownInWholePercents) {
    for (const auto& [level, levels, percent] : {std::tuple(2, 3, "66%"),
                                                 {3, 3, "100%"},
                                                 {0, 3, "0%"},
                                                 {2, 0, "0%"},
                                                 {50000000, 100000000, "50%"}}) {
        Area.CurrentLevelOrder = level;
        Area.LevelCount = levels;
        EXPECT_EQ(Area.CompletedPercent(), percent);
    }
}

TEST_F(AreaTest, ABattlesRewardIsSummedUp) {
    ServerAreaReward reward(engine::Json::Parse(
        R"({"r":[{"t":"gold","v":10},{"t":"card","v":3},{"t":"gold","v":5},{"t":"xp","v":7}],
            "xp":[{"h":"11|1|2|2|600|640|0|0|0|0|0"}],"uc":1})"));
    // The two gold entries add up, 10 + 5. The 3 of the card belongs to neither sum.
    EXPECT_EQ(reward.Gold, 15);
    EXPECT_EQ(reward.XP, 7);
    EXPECT_EQ(reward.HeroXP.at(0)->XP, 640);
    EXPECT_FALSE(reward.Claimed);
    // An empty record sets the gold to zero and counts as claimed, since uc is missing, but the
    // heroes' experience stays for display.
    reward.UpdateFromJSON(engine::Json::Parse("{}"));
    EXPECT_EQ(reward.Gold, 0);
    EXPECT_EQ(reward.HeroXP.size(), 1u);
    EXPECT_TRUE(reward.Claimed);
}

}  // namespace
