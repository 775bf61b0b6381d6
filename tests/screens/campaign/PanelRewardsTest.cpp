/*
 * Checks the panel that shows the player's rewards one at a time and lets him claim their entries
 * by a tap. Give puts a reward into Campaign, Open shows the panel, and Tap clicks a card of the
 * reward on show. A claim pays at once and sends a request, and the test then plays the server
 * with Answer and Taken or with Refuse. The frames after an answer matter, because a finished
 * reward needs time to leave before the next one or the empty text appears.
 */
#include "../shared/ShopTest.h"
#include "engine/ui/Label.h"
#include "gui/buttons/GUIButton.h"
#include "screens/campaign/ListItemReward.h"
#include "screens/campaign/PanelRewards.h"
#include "screens/shared/PackCards.h"
#include "state/campaign/ServerReward.h"
#include "support/ExpectedLog.h"

namespace {

class PanelRewardsTest : public ShopTest {
  protected:
    void SetUp() override {
        ShopTest::SetUp();
        Load(R"(<use template="screens/shared/PackCards"/><use template="screens/campaign/PanelRewards"/>)");
        Connect();
        Frames(2);
    }
    // Gives the player a reward with these entries, `age` seconds old.
    void Give(int id, int age, const std::string& entries) const {
        // The reward is added to those already there: a test that gives 1 and then 2 finds one on
        // show and one waiting.
        Campaign->ReadRewards(engine::Json::Parse(
            fmt::format(R"([{{"ID":{},"t":"Reward {}","d":{},"c":0,"rw":[{}]}}])", id, id, age, entries)));
    }
    static PanelRewards& Panel() { return *PanelRewards::Instance; }
    static void Open() {
        Panel().Show();
        Frames(10);
    }
    static std::string Info() { return Panel().RewardsInfoLabel->Text(); }
    static ListItemReward* Item() { return Panel().RewardListContainer->GetBelow<ListItemReward>(); }
    void Tap(int slot) {
        Item()->CardList->GetItemCast<GUICard>(slot)->Click();
        Frames(1);
    }
    // The server refuses the claim, and sends the player's rewards again.
    void Refuse(const std::string& rewards) {
        // Hides the function of the same name in HubTest and carries on where that one ends. A
        // refused claim makes the game ask for "fullinfo", so the rewards are read anew and
        // OnInfoLoaded tells the panel, in this order.
        HubTest::Refuse(R"({"error":"CLAIM","errortext":"no"})");
        EXPECT_EQ(Connector->Sent.back()->QueryValues().Get("a"), "fullinfo");
        Campaign->ReadRewards(engine::Json::Parse(rewards));
        Hub->OnInfoLoaded.Raise();
        Frames(3);
    }
    int Left(int id, size_t slot) const { return Campaign->Rewards.Get(id)->Cards[slot]->Number; }
    static std::string Taken(int id, const std::string& more = "") {
        // The answer says that nothing is left of the entry. The doubled braces are how fmt writes
        // a single one.
        return fmt::format(R"({{"rewardaction":{{"rw":{{"ID":{},"c":1,"rw":[{{"a":0}}]}}{}}}}})", id, more);
    }

    static constexpr const char* Gold = R"({"t":"gold","v":40,"a":1})";
    static constexpr const char* Pack = R"({"t":"pack","tt":"cp2","a":1})";
};

TEST_F(PanelRewardsTest, TheNewestComesFirst) {
    Open();
    EXPECT_EQ(Info(), "You have no rewards at this time.");
    // 7300 seconds are a little over two hours, and the label drops the rest.
    Give(1, 7300, Gold);
    Panel().ShowFirstReward();
    EXPECT_EQ(Item()->TimeLabel->Text(), "2 hours ago");
    Give(2, 0, Gold);
    Panel().ShowFirstReward();
    EXPECT_EQ(Info(), "1 additional reward waiting...");
    EXPECT_EQ(Item()->TitleLabel->Text(), "Reward 2");
    EXPECT_EQ(Item()->TimeLabel->Text(), "Now");
    // The third reward is older than both others. It raises the number of those waiting but does
    // not come to the front.
    Give(3, 9000, Gold);
    Panel().ShowFirstReward();
    EXPECT_EQ(Info(), "2 additional rewards waiting...");
}

TEST_F(PanelRewardsTest, ARefusedClaimTakesBackTheGold) {
    Give(1, 0, Gold);
    Open();
    Tap(0);
    // The second tap on a card already claimed must not pay again: 100 and 40 make 140, not 180.
    Tap(0);
    EXPECT_EQ(Campaign->Gold, 140);
    ASSERT_TRUE(Sent("t", "reward"));
    EXPECT_EQ(Sent("t", "reward")->QueryValues().Get("rslot"), "0");
    Refuse(R"([{"ID":1,"c":0,"rw":[{"a":1}]}])");
    EXPECT_EQ(Campaign->Gold, 100);
    EXPECT_EQ(Left(1, 0), 1);

    // After a refusal the same entry can be claimed once more, and this time the gold stays.
    Tap(0);
    Answer(Taken(1));
    Frames(40);
    EXPECT_EQ(Campaign->Gold, 140);
    EXPECT_EQ(Info(), "You have no rewards at this time.") << "it goes when all is taken";
}

TEST_F(PanelRewardsTest, AClaimedRewardIsGoneWhateverTheAnswerLeavesOut) {
    for (const char* answer :
         {R"({"rewardaction":{"rw":{"rw":[{"a":0},{"a":1}]}}})", R"({"rewardaction":{}})", "{}"}) {
        // Each pass starts with a fresh reward 1. The panel still stands where the pass before
        // left it, hence the call of ShowFirstReward.
        Campaign->Rewards.Clear();
        Give(1, 0, std::string(Gold) + "," + Gold);
        Open();
        Panel().ShowFirstReward();
        for (const int slot : {0, 1}) {
            Tap(slot);
            // The request must name reward 1 in each pass and for both slots, also after an answer
            // that carried no ID.
            EXPECT_EQ(Sent("t", "reward")->QueryValues().Get("rid"), "1") << answer;
            if (slot == 0)
                Answer(answer);
            else
                AnswerWithoutNews();
            Frames(40);
        }
        EXPECT_EQ(Info(), "You have no rewards at this time.") << answer;
    }
}

TEST_F(PanelRewardsTest, ARewardTakenOnAnotherDeviceMakesWayForTheNext) {
    // A server may leave out a reward that was taken.
    for (const char* told : {R"([{"ID":1,"c":1,"rw":[{"a":0}]}])", "[]"}) {
        Campaign->Rewards.Clear();
        Give(1, 0, Gold);
        Give(2, 60, Gold);
        Open();
        Panel().ShowFirstReward();
        Tap(0);
        Refuse(told);
        Frames(30);
        EXPECT_EQ(Item()->TitleLabel->Text(), "Reward 2") << told;
    }
}

TEST_F(PanelRewardsTest, AClaimStaysUnderWayWhenItsRewardIsShownAgain) {
    Give(1, 0, R"({"t":"goldw","v":40,"a":3})");
    // Shows the reward again while its claim is unanswered. The card then on show has to know of
    // the claim, or the player could tap it a second time.
    const auto comeBack = [this] {
        Tap(0);
        Panel().ShowFirstReward();
        Frames(30);
        EXPECT_FALSE(Item()->CardList->GetItemCast<GUICard>(0)->Enabled()) << "it is on its way";
    };
    Open();
    comeBack();
    // The refusal gives back all 3, and with that the card can be tapped again.
    Refuse(R"([{"ID":1,"c":0,"rw":[{"a":3}]}])");
    EXPECT_TRUE(Item()->CardList->GetItemCast<GUICard>(0)->Enabled()) << "he may try again";
    comeBack();
    Answer(Taken(1));
    Frames(30);
    EXPECT_EQ(Info(), "You have no rewards at this time.");
}

TEST_F(PanelRewardsTest, TheBoxOfAPackClosesIfNoCardsCome) {
    Give(1, 0, Pack);
    Open();
    Tap(0);
    // The box opens with the tap, before the answer is there. It therefore has to close by itself
    // both after a refusal and after an answer without cards.
    EXPECT_TRUE(PackCards::Instance->Host().IsActive());
    Refuse(R"([{"ID":1,"c":0,"rw":[{"a":1}]}])");
    EXPECT_FALSE(PackCards::Instance->Host().IsActive());
    Panel().ClaimNext();  // as a tap on the button below the reward does
    Frames(1);
    Answer(Taken(1));
    Frames(40);
    EXPECT_FALSE(PackCards::Instance->Host().IsActive()) << "nothing was in it";
    EXPECT_EQ(Info(), "You have no rewards at this time.");
}

}  // namespace
