/*
 * Checks how areas of the map are read from JSON and changed by battles. One test reads a loose
 * ServerArea against the challenge modes in the rules and the standard cards; the other lets the
 * campaign add areas and update their progress.
 */
#include "state/campaign/ServerArea.h"
#include "state/cards/ServerCard.h"
#include "state/rules/ChallengeMode.h"
#include "support/CardTexts.h"
#include "support/Hub.h"

namespace {

class WorldMapTest : public HubTest {
  protected:
    void TearDown() override {
        // The standard cards are static and would outlast the test.
        ServerCard::StandardCards.Clear();
        HubTest::TearDown();
    }
    void Read(const std::string& fields) {
        Area.UpdateFromJSON(engine::Json::Parse(R"({"ID":3,"type":"Main",)" + fields + "}"));
    }
    ServerArea Area{};
};

TEST_F(WorldMapTest, AnAreaHasChallengeModesFromTheRules) {
    JSONSerializable::UpdateFromJSON_String(
        Rules->ChallengeModes,
        engine::Json::Parse(R"([{"ID":"eli","title":"Elite"},{"ID":"fog","title":"Fog"}])"));
    ServerCard::ReadStandardCards(engine::Json::Parse(std::string("[\"") + Bolt + "\"]"));
    // The rules do not know "gone", so three modes are stored but two are offered, and "fog" has
    // index 1 instead of 2.
    Read(R"("md":"fog","chl":{"t":["eli","gone","fog"],"c":[1,0]},"rws":{"ch":{"id":101,"n":3}})");
    EXPECT_EQ(Area.ChallengeModes.size(), 3u);
    EXPECT_EQ(Area.ChallengeCompletedCount, 1);
    ASSERT_EQ(Area.GetChallengeModes().size(), 2u);
    EXPECT_TRUE(Area.GetChallenge(0)->Completed);
    // The area marks a copy as completed; the shared rule stays unmarked.
    EXPECT_FALSE(Rules->ChallengeModes.Get("eli")->Completed);
    EXPECT_FALSE(Area.GetChallenge(2));
    EXPECT_EQ(Area.GetCurrentChallengeIndex(), 1);
    EXPECT_EQ(Area.ChallengeReward()->Name, "Bolt");
    EXPECT_EQ(Area.ChallengeReward()->Number, 3);
    // Without "md" no challenge is current, and an unknown card id gives no reward.
    Read(R"("rws":{"ch":{"id":999,"n":3}})");
    EXPECT_FALSE(Area.ChallengeReward());
    EXPECT_EQ(Area.GetCurrentChallengeIndex(), -1);
}

TEST_F(WorldMapTest, BattlesUnlockAndExploreAreas) {
    const auto read = [](const char* text) { return engine::Json::Parse(text); };
    Campaign->UpdateAreas(read(R"({"ID":3,"type":"Main","xpl":1})"));
    const auto old = Campaign->Areas.Get(3);
    const auto unlocked =
        Campaign->UnlockAreasFromJSON(read(R"([{"ID":5,"type":"Side"},{"ID":4,"type":"Main"}])"));
    ASSERT_EQ(unlocked.size(), 2u);
    EXPECT_EQ(unlocked[0]->AreaID, 5);
    EXPECT_TRUE(unlocked[0]->New);
    EXPECT_FALSE(old->New);
    // Unknown or unreadable ids are skipped and create no area.
    Campaign->UpdateAreaCompletions(read(R"({"3":7,"99":1,"x":1})"));
    EXPECT_EQ(old->Explored, 7);
    EXPECT_EQ(unlocked[0]->Explored, 0);
    EXPECT_EQ(Campaign->Areas.size(), 3u);
}

}  // namespace
