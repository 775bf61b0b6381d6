/*
 * Checks the quest panel and the box of daily quests against a ServerQuests that the fixture adds
 * to the hub. Tell plays the server by feeding quests as JSON, Open shows the panel and lets its
 * frames run, and Rows and CanClaim read what the player would see. Claims pay at once in
 * Campaign, and Answer or Refuse then decides whether the pay stays. Other tests follow the change
 * of the day, in which the list is empty for a while and the panel has to wait, ask again or say
 * that there is nothing.
 */
#include "../shared/ShopTest.h"
#include "engine/ui/Control.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/look/CardConfig.h"
#include "gui/buttons/GUIButton.h"
#include "gui/lists/AwaitedList.h"
#include "gui/lists/ScrollInfinite.h"
#include "screens/campaign/DailyQuestReward.h"
#include "screens/campaign/ListItemQuest.h"
#include "screens/campaign/ModalDailyQuest.h"
#include "screens/campaign/PanelQuests.h"
#include "screens/shared/PackCards.h"
#include "state/quests/ServerQuests.h"
#include "support/CardTexts.h"

namespace {

constexpr const char* Gold = R"({"t":"gold","v":250,"a":1})";
const std::string TwoBolts = fmt::format(R"({{"t":"card","n":2,"a":2,"d":"{}"}})", Bolt);

class PanelQuestsTest : public ShopTest {
  protected:
    void SetUp() override {
        ShopTest::SetUp();
        Quests = &Hub->Host().Add<ServerQuests>();
        Hub->ServerQuests = Quests;
        Load(R"(<use template="cards/face/CardScreenGrabber"/><use template="screens/shared/PackCards"/>
                <use template="screens/campaign/PanelQuests"/><use template="screens/campaign/ModalDailyQuest"/>)");
        Connect();
        Frames(2);
    }
    // A quest as the server sends it. `done`: 1 if it is done; `waiting`: 1 if its reward can be claimed.
    static std::string Entry(const std::string& id, int done, int waiting, const std::string& reward = Gold,
                             const std::string& category = "") {
        // The number `done` fills both "p" and the first value of "co", so the two agree.
        // Entry("7", 1, 1, Gold, "gnt") gives quest 7 with the title "Quest 7", progress 1 of 4, a
        // reward of 250 gold to claim and the category "gnt".
        return fmt::format(
            R"({{"ID":"{0}","tt":"Quest {0}","tx":"Do it.","cat":"{4}","t":4,"p":{1},"co":[{1},1],"cl":{2},"rw":{3}}})",
            id, done, waiting, reward, category);
    }
    void Tell(const std::string& dailies, const std::string& achievements = "", int streak = 0) const {
        // The 20529 seconds are 5 hours, 42 minutes and 9 seconds. The 9 seconds leave room for
        // frames that pass before a test reads "05:42:".
        Quests->UpdateFromJSONInitial(engine::Json::Parse(fmt::format(
            R"({{"dt":20529,"ds":{},"qs":{{"d":[{}],"a":[{}]}}}})", streak, dailies, achievements)));
    }
    static PanelQuests& Panel() { return *PanelQuests::Instance; }
    static void Open() {
        Panel().Show();
        Frames(30);
    }
    static ListItemQuest* Row(int index) {
        return dynamic_cast<ListItemQuest*>(Panel().QuestList->GetListItem(index));
    }
    // Each ID is followed by a space, the last one too. A hidden list reads as no rows at all, and
    // the loop ends at the first index without a quest row.
    static std::string Rows() {
        std::string ids;
        for (int i = 0; Panel().QuestList->Host().IsActive() && Row(i); ++i) ids += Row(i)->Quest->ID + " ";
        return ids;
    }
    static bool CanClaim(int row) { return Row(row)->ButtonClaim->Host().IsActive(); }

    ServerQuests* Quests = nullptr;
};

TEST_F(PanelQuestsTest, OpensTheTabWithTheMostRewards) {
    // One daily reward waits against four achievements, two of them in the category "gnt". The
    // panel opens on the achievements, without those of that category.
    const std::string one = Entry("1", 1, 1), main = Entry("1", 1, 1) + "," + Entry("2", 1, 1);
    const std::string gauntlet = Entry("7", 1, 1, Gold, "gnt") + "," + Entry("8", 1, 1, Gold, "gnt");
    Tell(one, main + "," + gauntlet);
    Open();
    EXPECT_TRUE(Panel().GlowAchievements->IsActive());
    EXPECT_EQ(Rows(), "1 2 ");
    Panel().ClickAchievements("gnt");
    EXPECT_EQ(Rows(), "7 8 ");
    // A category without quests must empty the list, since the rows of "gnt" were shown just
    // before.
    Panel().ClickAchievements("none");
    EXPECT_EQ(Rows(), "") << "not the rows of the tab before";
    Panel().ClickDaily();
    EXPECT_TRUE(Panel().DailyRewardContainer->IsActive());
    EXPECT_EQ(Rows(), "1 ");
}

TEST_F(PanelQuestsTest, DailyQuestsAreSortedAndTheCurrentDayOfTheStreakGlows) {
    const auto shine = [] {
        std::string days;
        for (const auto* day : Panel().DailyRewardContainer->GetAllBelow<DailyQuestReward>())
            days += day->Glow->Host().IsActive() ? '*' : '.';
        return days;
    };
    // The IDs are sent out of order and compared as text, so "10" comes before "2".
    Tell(Entry("2", 1, 0) + "," + Entry("10", 0, 0) + "," + Entry("0", 0, 0) + "," + Entry("1", 1, 0), "", 2);
    Open();
    EXPECT_EQ(Rows(), "0 1 10 2 ");
    // Two days of the streak are complete and today's quests are not, so the third day glows. Once
    // all are done, today is already counted in the 2 and the second day glows.
    EXPECT_EQ(shine(), "..*..");
    EXPECT_FALSE(Panel().ButtonStarAchievementsGauntlet->IsActive());
    Tell(Entry("10", 1, 0) + "," + Entry("0", 1, 0), "", 2);
    Panel().ClickDaily();
    EXPECT_EQ(shine(), ".*...");
    Panel().OnTimerEachSecond();
    EXPECT_EQ(Panel().DailyTimerLabel->Text().substr(0, 6), "05:42:");
}

TEST_F(PanelQuestsTest, ARefusedClaimTakesBackItsReward) {
    Tell(Entry("1", 1, 1) + "," + Entry("2", 1, 1, TwoBolts));
    Open();
    // The second click must do nothing: 100 gold plus 250 is 350, and a second payment would make
    // it 600.
    for (int i = 0; i < 2; ++i) Row(0)->ClickClaim();
    EXPECT_EQ(Campaign->Gold, 350);
    EXPECT_FALSE(CanClaim(0));
    EXPECT_TRUE(Row(0)->RewardClaimedLabel->IsActive());
    ASSERT_TRUE(Sent("a", "quest"));
    EXPECT_EQ(Sent("a", "quest")->QueryValues().Get("t"), "d");
    Refuse(R"({"error":"QUEST","errortext":"no"})");
    Frames(3);
    EXPECT_EQ(Campaign->Gold, 100);
    EXPECT_TRUE(CanClaim(0));
    // Both quests count as unclaimed again, the refused one included.
    EXPECT_EQ(Quests->UnclaimedDaily, 2);

    // The same refusal with a reward of cards: the two copies are handed out at once and taken
    // back again.
    Row(1)->ClickClaim();
    EXPECT_EQ(Owned(101), 2);
    Refuse(R"({"error":"QUEST","errortext":"no"})");
    Frames(3);
    EXPECT_EQ(Owned(101), 0);
}

TEST_F(PanelQuestsTest, AClaimedPackDealsItsCards) {
    Tell(Entry("1", 1, 1, R"({"t":"pack","tt":"cp2","a":1})"));
    Open();
    EXPECT_EQ(Row(0)->CardIcon->Sprite(), CardConfig::Instance->PackBackground2) << "as in the shop";
    Row(0)->ClickClaim();
    // A claim alone does not open the box of the pack, because the cards are not known before the
    // answer brings "packItems".
    EXPECT_FALSE(PackCards::Instance->Host().IsActive());
    Answer(fmt::format(R"({{"packItems":[{}]}})", TwoBolts));
    Frames(3);
    EXPECT_TRUE(PackCards::Instance->Host().IsActive());
    EXPECT_FALSE(CanClaim(0));
}

TEST_F(PanelQuestsTest, ANewDayReplacesTheQuestsThatAreShown) {
    Tell(Entry("1", 1, 1));
    Open();
    const auto old = Row(0)->Quest;
    // The panel hears of the change through the event, so clearing the list without raising it
    // would not tell the panel.
    Quests->QuestsDaily.Clear();
    Quests->QuestsUpdated.Raise();
    EXPECT_EQ(Rows(), "");
    // The new quest has the same ID as the old one. The row must take the new object all the same,
    // or it would still offer yesterday's reward.
    Tell(Entry("1", 0, 0));
    ASSERT_EQ(Rows(), "1 ");
    EXPECT_NE(Row(0)->Quest, old);
    EXPECT_FALSE(CanClaim(0));
}

// The server may send other data before the quests of the new day.
TEST_F(PanelQuestsTest, QuestsOfANewDayAreAwaitedUntilTheServerSendsThem) {
    Tell(Entry("1", 1, 1));
    Open();
    Quests->DailyRefreshTimer->StartTimer(86400, 0);
    Quests->QuestsDaily.Clear();
    // This message holds no quests, so it must not pass for the answer that the panel awaits.
    Quests->UpdateFromJSON(engine::Json::Parse(R"({"ev":[]})"));
    // Seventy frames of 0.1 seconds make about seven seconds of waiting.
    Frames(70, 0.1);
    EXPECT_EQ(Rows(), "");
    EXPECT_TRUE(Panel().Awaited->Words->IsActiveInTree());
    Tell(Entry("1", 0, 0));
    EXPECT_EQ(Rows(), "1 ");
    EXPECT_FALSE(Panel().Awaited->Words->IsActive());
}

TEST_F(PanelQuestsTest, NoSignShowsWhileQuestsAreNotLoaded) {
    Quests->RefreshQuests();
    Quests->DailyRenewed = true;
    Open();
    const PanelQuests& panel = Panel();
    // A sign may be hidden by itself or by a parent, so the test asks whether it is active in the
    // tree.
    for (const auto& sign :
         {panel.StarDaily, panel.StarAchievements, panel.StarAchievementsGauntlet, panel.BannerDailyNew})
        EXPECT_FALSE(sign->IsActiveInTree()) << sign->Path();
    // No day may be marked as the current one while the streak is unknown.
    for (const DailyQuestReward* day : panel.DailyRewardContainer->GetAllBelow<DailyQuestReward>())
        EXPECT_EQ(day->Button->Colors().Disabled, day->ColorInactive);
    EXPECT_TRUE(Quests->DailyRenewed) << "he has seen none";
}

TEST_F(PanelQuestsTest, TheDaysQuestsAreNewUntilTheirTabIsOpened) {
    Tell(Entry("1", 0, 0), Entry("1", 1, 1));
    Quests->DailyRenewed = true;
    Open();
    // The waiting achievement draws the panel to the other tab. The daily quests are thus not seen
    // yet and stay new.
    EXPECT_TRUE(Panel().GlowAchievements->IsActive());
    EXPECT_TRUE(Panel().BannerDailyNew->IsActive());
    EXPECT_TRUE(Quests->DailyRenewed);
    Panel().ClickDaily();
    // Opening the tab clears the flag but leaves the banner for this visit, so that the player can
    // still see it.
    EXPECT_TRUE(Panel().BannerDailyNew->IsActive());
    EXPECT_FALSE(Quests->DailyRenewed);
}

TEST_F(PanelQuestsTest, AfterADayWithoutQuestsThoseOfTheNextDayAreLoaded) {
    // Calls the panel's timer by hand and then lets a frame of one second pass, so clock and timer
    // advance together.
    const auto live = [](int seconds) {
        for (int second = 0; second < seconds; ++second) {
            Panel().OnTimerEachSecond();
            Frames(1, 1);
        }
    };
    Quests->RefreshQuests();
    // Data without quests leaves the panel waiting, and within the six seconds below it has to ask
    // for them.
    Quests->UpdateFromJSONInitial(engine::Json::Parse(R"({"ev":[]})"));
    Open();
    live(6);
    Answer(R"({"quest":{"qs":{"d":[]}}})");
    const size_t asked = Connector->Sent.size();
    // An empty list is an answer too: for a minute the panel sends nothing and says that there are
    // none today, instead of waiting on.
    live(60);
    EXPECT_EQ(Connector->Sent.size(), asked);
    EXPECT_FALSE(Panel().Awaited->Words->IsActive());
    EXPECT_TRUE(Panel().NoneToday->IsActiveInTree());
    // The next request has to come within these ten minutes, or a player who leaves the panel open
    // would never see the new quests.
    live(600);
    ASSERT_GT(Connector->Sent.size(), asked);
    Answer(R"({"quest":{"qs":{"d":[)" + Entry("1", 0, 0) + "]}}}");
    Frames(3);
    EXPECT_EQ(Rows(), "1 ");
    EXPECT_FALSE(Panel().NoneToday->IsActive());
}

TEST_F(PanelQuestsTest, AQuestWithoutATargetHasNoProgress) {
    // With a target of 0 the progress of 3 has nothing to be divided by, so the bar has to stay at
    // 0.
    Tell(R"({"ID":"1","tt":"","tx":"Wait.","t":0,"p":3,"co":[0,1]})");
    Open();
    EXPECT_EQ(Row(0)->ProgressBar->Value(), 0);
    EXPECT_EQ(Row(0)->ProgressLabel->Text(), "3 / 0");
    EXPECT_FALSE(Row(0)->Titlebanner->Host().IsActive());
}

TEST_F(PanelQuestsTest, AClaimInTheBoxOfDailyQuestsPaysAndCountsForTheQuestToClaimAll) {
    Tell(Entry("0", 0, 0) + "," + Entry("1", 1, 1) + "," + Entry("2", 1, 0));
    Quests->DailyRenewed = true;
    ModalDailyQuest& box = *ModalDailyQuest::Instance;
    box.Show();
    EXPECT_EQ(box.Title->Text(), "New Daily Quests!");
    EXPECT_FALSE(Quests->DailyRenewed);
    // Quest 0 counts the claimed quests itself, although its own entry says 0. Quest 2 is claimed
    // already, quest 1 is done but still waits, so it starts at 1 and the claim below makes it 2.
    EXPECT_EQ(box.QuestMain->ProgressLabel->Text(), "1 / 4");
    EXPECT_FALSE(box.QuestObjectives[2]->Host().IsActive()) << "there are two";
    box.QuestObjectives[0]->ClickClaim();
    EXPECT_EQ(box.QuestMain->ProgressLabel->Text(), "2 / 4") << "it counts the others";
    EXPECT_EQ(Campaign->Gold, 350);
}

}  // namespace
