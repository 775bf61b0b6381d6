/*
 * Checks two rules about ending rewards: a screen calls back once and drops its pending delayed
 * calls, and a finished battle answers to its own ID alone.
 */
#include "engine/authored/Registry.h"
#include "screens/battle/rewards/FinishedBattle.h"
#include "screens/battle/rewards/RewardScreen.h"
#include "state/battles/ServerGame.h"
#include "support/UiTest.h"

namespace {

// A minimal reward screen that is wanted when the claim has "page". Late counts the delayed calls
// that really ran.
struct Page : RewardScreen {
    int Late = 0;
    bool ShouldShow() override { return RewardJSON.Has("page"); }
    void DoShow() override {
        Host().SetActive(true);
        CallLater(1, [this] { ++Late; });
    }
};
AUTHORED(Page, RewardScreen);

class RewardScreenTest : public UiTest {};

TEST_F(RewardScreenTest, CompletesOnceAndDropsDelayedCalls) {
    Page& page = *Load(R"(<widget name="Page"><Page/></widget>)").GetBelow<Page>(engine::Parts::All);
    // The ShouldShow without parameters in Page hides the one with two, so the calls go through a
    // reference to the base.
    RewardScreen& screen = page;
    EXPECT_FALSE(screen.ShouldShow(nullptr, engine::Json::Parse(R"({"other":1})")));
    EXPECT_TRUE(screen.ShouldShow(nullptr, engine::Json::Parse(R"({"page":1})")));
    int done = 0;
    screen.Show([&] { ++done; });
    EXPECT_FALSE(screen.Completed());
    screen.Complete();
    screen.Complete();
    // Two seconds pass, longer than the delay of one second in DoShow, so a call that survived
    // Complete would be counted.
    Frames(20, 0.1);
    EXPECT_EQ(done, 1);
    EXPECT_EQ(page.Late, 0);
    EXPECT_TRUE(page.Host().IsActive()) << "the last page stays";
}

TEST(FinishedBattleTest, OnlyTheBattlesOwnIdReadsAndCompletesTheClaim) {
    int done = 0;
    FinishedBattle battle(7, engine::Json::Parse(R"({"sg":5})"), [&] { ++done; });
    EXPECT_FALSE(battle.Claim(8));
    battle.Complete(8);
    EXPECT_EQ(done, 0);
    EXPECT_EQ(battle.Claim(7)["sg"].Int(), 5);
    battle.Complete(7);
    battle.Complete(7);
    EXPECT_EQ(done, 1);
}

}  // namespace
