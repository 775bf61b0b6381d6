/*
 * Tests the event banner and the full event panel in one scene, both fed with quest events parsed
 * from short JSON snippets. SetUp loads the two, enters the panel in the game config and places it
 * in a bare host widget. A test then builds an event with Event(), passes it to Banner() or
 * Panel(), lets frames pass where pages turn, fill or scroll, and compares labels, active objects
 * and scroll positions. Ranks in the JSON count from 0, those in the labels from 1.
 */
#include "../../shared/ShopTest.h"
#include "cards/widget/GUICard.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "foundation/look/GameConfig.h"
#include "foundation/scene/UtilScene.h"
#include "foundation/text/Util.h"
#include "gui/elements/UIFader.h"
#include "screens/flow/event/GUIElementEvent.h"
#include "screens/flow/event/GUIEventGoalItem.h"
#include "screens/flow/event/GUIFullElementEvent.h"
#include "screens/flow/event/RewardObject.h"
#include "state/quests/ServerQuest.h"
#include "state/quests/ServerQuestEvent.h"

namespace {

class EventPanelTest : public ShopTest {
  protected:
    void SetUp() override {
        ShopTest::SetUp();
        Load(
            R"(<use template="screens/flow/event/GUIElementEvent"/><use template="screens/flow/event/GUIFullElementEvent"/>
                <widget name="Host"/>)");
        Host = ::GUIRoot::Instance->Host()
                   .GetBelow<GUIElementEvent>(engine::Parts::All)
                   ->Host()
                   .Parent()
                   ->Find("Host");
        GameConfig::Instance->HiddenEventsGUI =
            ::GUIRoot::Instance->Host().GetBelow<GUIFullElementEvent>(engine::Parts::All)->Host();
        Panel().ShowInElement(*Host);
    }
    static GUIElementEvent& Banner() {
        return *::GUIRoot::Instance->Host().GetBelow<GUIElementEvent>(engine::Parts::All);
    }
    static GUIFullElementEvent& Panel() { return *GUIFullElementEvent::Shared(); }
    // The argument is put in before the closing brace and so has to begin with a comma. Without it
    // the event is active for 3600 s and has neither points nor a rank.
    static std::shared_ptr<ServerQuestEvent> Event(const std::string& more = "") {
        auto event = std::make_shared<ServerQuestEvent>();
        event->UpdateFromJSON(engine::Json::Parse(
            R"({"ID":"e","n":"The Long Toll","d":"Pay.","s":"user","a":1,"dl":3600)" + more + "}"));
        return event;
    }
    // Each key is the last rank of its tier, which starts after the previous key: 1, 3, 10 and 50
    // stand for #1, #2-3, #4-10 and #11-50.
    static const char* Tiers() {
        return R"(,"rrw":{"1":[{"t":"gems","v":60,"a":1}],"3":[{"t":"gems","v":40,"a":1}],
                          "10":[{"t":"gems","v":20,"a":1}],"50":[{"t":"gold","v":9,"a":1}]})";
    }
    static const char* Milestones() {
        return R"(,"ms":{"200":[{"t":"gold","v":4,"a":1}],"500":[{"t":"gold","v":5,"a":1}],
                         "1000":[{"t":"gold","v":6,"a":1}],"2000":[{"t":"gold","v":7,"a":1}]})";
    }
    // The titles of the rewards in their order; a star marks what glows, a minus what is claimed.
    static std::string Listed() {
        std::string listed;
        for (const auto* reward : Panel().RankRewardList->GetAllBelow<RewardObject>())
            listed += Util::StripTags(reward->Label->Text()) + (reward->LabelGlow->IsActive() ? "* " : " ") +
                      (reward->LabelClaimed->Host().IsActive() ? "- " : "");
        return listed;
    }

    engine::Object* Host = nullptr;
};

TEST_F(EventPanelTest, TheBannerStaysForHalfAnHourAfterTheEnd) {
    const auto event = Event(R"(,"r":1233)");
    Banner().Show(event);
    EXPECT_EQ(Banner().Rank->Text(), "#1.234");
    EXPECT_TRUE(Banner().Pages[0]->IsActive());
    Frames(90);
    EXPECT_FALSE(Banner().Pages[0]->IsActive()) << "it turns by itself";
    // A new object with the same ID stands for an update of the event, and the banner has to stay
    // on the page it had turned to.
    Banner().Show(Event(R"(,"r":1233)"));
    EXPECT_FALSE(Banner().Pages[0]->IsActive()) << "news turn nothing back";
    Banner().Show(event);
    // The second argument is the time left, here 29 minutes past the end. At exactly 30 minutes
    // past it the banner is already gone.
    event->Deadline->StartTimer(3600, -29 * 60);
    Banner().OnTimerEachSecond();
    EXPECT_EQ(Banner().Timer->Text(), "Done");
    event->Deadline->StartTimer(3600, -30 * 60);
    Banner().OnTimerEachSecond();
    EXPECT_FALSE(Banner().Host().IsActive());
    Banner().Show(nullptr);
    EXPECT_FALSE(Banner().Host().IsActive());
}

TEST_F(EventPanelTest, AnEventOfClansAsksAPlayerWithoutAClanToJoinOne) {
    Banner().Show(Event(R"(,"sc":1,"s":"clan")"));
    EXPECT_EQ(Banner().Rank->Text(), "Join a\nClan to\nparticipate");
    EXPECT_FALSE(Banner().Score->Host().IsActive());
    Frames(90);
    EXPECT_TRUE(Banner().Pages[1]->IsActive()) << "it does not turn";
    Banner().ClickPage(false);
    EXPECT_TRUE(Banner().Pages[2]->IsActive());
    Panel().Show(Event(R"(,"sc":1,"s":"clan")"));
    EXPECT_TRUE(Panel().FrontNoClanContainer->IsActive());
}

TEST_F(EventPanelTest, GoalsShowThePlayersProgress) {
    // Shows a new event with a single goal and returns its row. Read a row before the next call,
    // since that call shows another event in the same container.
    const auto row = [](const char* goal) {
        Banner().Show(Event(fmt::format(R"(,"mo":[{{"ID":"1","co":[0,1],"rw":["10"],{}}}])", goal)));
        return Banner().GoalContainer->GetBelow<GUIEventGoalItem>(engine::Parts::All);
    };
    const GUIEventGoalItem* each = row(R"("tx":"Fifteen letters","t":-1,"p":3)");
    EXPECT_EQ(each->Progress->Text(), "each");
    EXPECT_FALSE(each->Slider->Host().IsActive());
    EXPECT_EQ(each->Text->Text(), "Fifteen letters");
    // This text has 16 characters and gets a line indent, the one above has 15 and gets none. The
    // bar shows progress by target, 1 / 4 = 0.25; the target of 0 below must leave it empty.
    const GUIEventGoalItem* counted = row(R"("tx":"Sixteen letters.","t":4,"p":1,"uo":[55])");
    EXPECT_EQ(counted->Text->Text(), "<line-indent=5%>Sixteen letters.");
    EXPECT_FLOAT_EQ(counted->Slider->FillAmount(), 0.25F);
    EXPECT_TRUE(counted->Checkmark->IsActive());
    EXPECT_EQ(row(R"("tx":"","t":0,"p":1)")->Slider->FillAmount(), 0) << "without a target";
}

TEST_F(EventPanelTest, TheBannerPromisesNoMilestoneBeyondTheLast) {
    // The last milestone lies at 2000, so 1999 points still have one ahead and 2000 have none.
    for (const int score : {1999, 2000}) {
        Banner().Show(Event(fmt::format(R"(,"sc":{})", score) + Milestones()));
        EXPECT_EQ(Banner().NextMilestone->Host().Parent()->IsActive(), score < 2000);
    }
}

TEST_F(EventPanelTest, TheFrontPageShowsTheNextRewardAndMilestone) {
    Panel().Show(Event(Tiers()));
    EXPECT_TRUE(Panel().ContentFront->Host().IsActive());
    EXPECT_EQ(Panel().FrontRewardLabel->Text(), "Compete\n<size=+20>To Win");
    // Rank 6 is place 7 and lies in #4-10, so the next better tier is #2-3; after 1200 points the
    // next milestone is 2000. In the case below nothing better is left, so the labels name what
    // was reached.
    Panel().Show(Event(std::string(R"(,"sc":1200,"r":6)") + Tiers() + Milestones()));
    EXPECT_EQ(Panel().FrontRewardLabel->Text(), "Next Reward\n<size=+20>#2-3");
    EXPECT_TRUE(Panel().FrontMilestoneLabel->Text().ends_with("2.000"));
    Panel().Show(Event(std::string(R"(,"sc":2000,"r":0)") + Tiers() + Milestones()));
    EXPECT_EQ(Panel().FrontRewardLabel->Text(), "Reward\n<size=+20>#1");
    EXPECT_TRUE(Panel().FrontMilestoneLabel->Text().ends_with("Earned"));
}

TEST_F(EventPanelTest, APrizeOfTwoCardsShowsThemNearlyAsLargeAsAPrizeOfOne) {
    // Place 2 has the prize of #1 ahead, which is two cards; the milestone prize of one card is
    // the measure. The two frames pass before the widths are read, so that the layout is done.
    Panel().Show(Event(
        std::string(R"(,"sc":1200,"r":1,"rrw":{"1":[{"t":"gems","v":6,"a":1},{"t":"gold","v":9,"a":1}]})") +
        Milestones()));
    Frames(2);
    const auto width = [](const engine::Object& prize) {
        return Util::PixelsOf(prize.GetBelow<GUICard>()->Host()).Size.x;
    };
    EXPECT_GT(width(*Panel().FrontAnchorReward), 0.9F * width(*Panel().FrontAnchorMilestone));
}

TEST_F(EventPanelTest, RewardsAndMilestonesScrollToThePlayersOwn) {
    Panel().Show(Event(std::string(R"(,"sc":1200,"r":6)") + Tiers() + Milestones()));
    Panel().ShowRewards(true);
    Panel().ShowMilestones(true);  // before the other page is filled
    Frames(5);
    // 1200 points have passed 200, 500 and 1000, so these are claimed and 2000 glows, with 2000 -
    // 1200 = 800 points to go. The list must hold milestones alone, although the rewards were
    // requested first.
    EXPECT_EQ(Listed(), "200 - 500 - 1.000 - 2.000* ");
    EXPECT_NE(Panel().RewardDescription->Text().find("800 points"), std::string::npos);
    EXPECT_FLOAT_EQ(Panel().RankRewardListScroll->Position().x, 1);
    Panel().ShowRewards(true);
    Frames(5);
    // The tiers run from the lowest to the best, and place 7 makes #4-10 glow.
    EXPECT_EQ(Listed(), "#11-50 #4-10* #2-3 #1 ");

    Panel().Show(Event(R"(,"sc":1,"ms":{"500":[{"t":"gold","v":5,"a":1}]})"));
    Panel().ShowMilestones(true);
    Frames(5);
    EXPECT_EQ(Panel().RankRewardListScroll->Position().x, 0) << "the only one";
}

TEST_F(EventPanelTest, TheResultNamesTheBestAndThePlayersOwnPlace) {
    const std::string best = R"(,"a":0,"tr":[{"un":"<size=900>Ann","cn":"Crows","p":"mage","s":1500}])";
    Panel().Show(Event(best));
    EXPECT_TRUE(Panel().ContentResults->Host().IsActive());
    EXPECT_EQ(Panel().ResultNameLabels[0]->Text(),
              Util::Foreign("<size=900>Ann") + "\n<size=-20><#C3BDB2FF>" + Util::Foreign("Crows"));
    EXPECT_EQ(Panel().ResultScoreLabels[0]->Text(), "1.500");
    EXPECT_EQ(Panel().ResultNameLabels[1]->Text(), "");
    EXPECT_NE(Panel().ResultMessageLabel->Text().find("did not participate"), std::string::npos);
    Panel().ShowResult(Event(best + R"(,"sc":5,"r":3,"urw":1)"));
    EXPECT_TRUE(Panel().ResultMessageLabel->Text().starts_with("<size=+60>#4</size>\nYour Rank\n\n"));
    EXPECT_TRUE(Panel().ObjectButtonDone->IsActive());
}

TEST_F(EventPanelTest, EqualScoresShareAPlace) {
    // Two players share the first place, so the next one is 3 and not 2. These entries have no p,
    // unlike the one in the test above, and get a trophy instead of a portrait.
    Panel().Show(Event(R"(,"a":0,"tr":[{"un":"Ann","s":450},{"un":"Ben","s":450},{"un":"Cleo","s":90}])"));
    std::string places;
    for (const auto& place : Panel().ResultPlaceLabels) places += place->Text() + " ";
    EXPECT_EQ(places, "1 1 3 ");
    EXPECT_FALSE(Panel().ResultPortraits[0]->Host().IsActive());
    EXPECT_TRUE(Panel().ResultTrophies[0]->IsActive()) << "in place of a face that nobody knows";
}

TEST_F(EventPanelTest, AnEventThatEndsWhileItIsOpenShowsItsResult) {
    for (const bool hasPoints : {false, true}) {
        SCOPED_TRACE(hasPoints);
        const auto event = Event(hasPoints ? R"(,"sc":5,"r":3)" : "");
        Panel().Show(event);
        EXPECT_TRUE(Panel().ContentFront->Host().IsActive());
        // The update goes into the event that is on show, without another Show(), so the panel has
        // to notice the end by itself while frames pass. Fields that the JSON leaves out keep
        // their values, which is why points and rank are still there in the second round.
        event->UpdateFromJSON(engine::Json::Parse(hasPoints ? R"({"a":0})" : R"({"a":0,"sr":0})"));
        Frames(3, 0.5);
        EXPECT_FALSE(Panel().ContentFront->Host().IsActive()) << "there is nothing to earn any more";
        EXPECT_TRUE(Panel().ContentResults->Host().IsActive());
        EXPECT_EQ(Panel().ObjectRankScore->IsActive(), hasPoints);
        // The change to the result happens once: when the front page is opened again by hand,
        // later frames must not take it away.
        Panel().ShowFront(true);
        Frames(3, 0.5);
        EXPECT_TRUE(Panel().ContentFront->Host().IsActive()) << "he may look once more";
    }
}

TEST_F(EventPanelTest, ARankingWithoutAnEndHasNoCountdown) {
    const auto event = Event(std::string(R"(,"r":6)") + Tiers());
    // A Timer that was never started stands for a ranking without an end. It has no front page to
    // go back to and opens with the rankings.
    event->Deadline = std::make_shared<Timer>();
    Panel().ShowAreaEvent(event);
    EXPECT_EQ(Panel().Timer->Text(), "");
    EXPECT_FALSE(Panel().ButtonFront->IsActive());
    EXPECT_TRUE(Panel().ContentRankings->Host().IsActive());
}

}  // namespace
