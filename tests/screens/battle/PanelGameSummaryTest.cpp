/*
 * Tests the summary after a battle, which shows the rewards from the server's JSON and then a
 * panel that leads on. The order matters: the claim is handed over with SetRewardsJSON before
 * Show, the rewards play or are hurried by taps, and then the continue button decides where to go.
 * Seen counts the callbacks of the summary, and Played records the ways taken as words, so it is
 * cleared before a button is pressed. Leave ends one summary so that the next can be shown. A
 * second fixture adds heroes, decks and an area to test the choice of another deck.
 */
#include "SummaryTest.h"
#include "foundation/text/Util.h"
#include "gui/boxes/MessageBox.h"
#include "gui/counters/GUICounter.h"
#include "gui/counters/InfoBarCampaign.h"
#include "screens/battle/rewards/PanelHeroXP.h"
#include "screens/battle/rewards/PanelLoot.h"
#include "screens/shared/DeckSelectItem.h"
#include "screens/shared/DeckSelector.h"
#include "screens/shared/Lessons.h"
#include "state/campaign/ServerArea.h"
#include "state/campaign/ServerDeck.h"
#include "state/cards/ServerHero.h"

using PanelGameSummaryTest = SummaryTest;

// Whatever the server sends, the player can go on, and the summary calls back once.
TEST_F(PanelGameSummaryTest, ThePanelToContinueShowsAfterEveryClaim) {
    const std::string card = R"({"t":"card","d":)" + Card();
    const std::string gold = R"({"t":"gold","v":50})";
    // The claims range from complete ones to values of the wrong type, such as a text where a list
    // belongs. None of them names a next step that is known, so all of them must end at "hub ".
    for (const std::string& claim : {
             std::string("{}"),
             R"({"rws":{"res":[{"t":"res","d":)" + Card() + "}]}}",
             R"({"rws":{"chests":[{"m":"chest","l":)" + gold + R"(},{"m":"chest","l":{"t":"?"}},{}]}})",
             std::string(R"({"rws":{"chests":[{"m":"chest","l":{"t":"?"}},7]}})"),
             std::string(R"({"rws":{"hero":[{"t":"hero","v":99}]},"noLootScreen":1})"),
             std::string(
                 R"({"xp":[{"h":"1|1|1|1|10|5|0|0|0|0|0"},{"h":"2|2|1|1|0|20|5|0|0|0|0"},{"h":"3"},{},{}]})"),
             R"({"xp":[{"h":"1|1|1|3|90|300|0|0|0|0|0","c":[)" + Card() + "," + Card() + "]}]}",
             R"({"rws":{"std":[)" + card + R"(,"l":1}]}})",
             R"({"rws":{"main":{"v":90},"std":[)" + card + "}," + card + R"(,"l":1,"ad":1}],"area":[)" +
                 gold + "," + gold + "]}}",
             std::string(R"({"war":{"me":{"n":"Ann","old":9,"new":7,"scm":12},"op":{"n":"Foe"}}})"),
             R"({"plg":{"WV":{"wave":12,"score":900,"scoreb":1000,"rank":3,"rws":[)" + gold + R"(,{}]}}})",
             std::string(R"({"next":{"action":"moon"},"noLootScreen":0})"),
             std::string(R"({"hIDs":"x","next":[],"sg":{},"title":[],"conTitle":{},"xp":"x","xpb":3,)"
                         R"("xpbNoDeath":[],"plg":{"WV":[]},"rws":{"chests":"x","hero":{},"main":[],"std":7,)"
                         R"("res":"x","area":3}})"),
             std::string(R"({"rws":[],"war":[1],"plg":"x","xp":[]})"),
         }) {
        SCOPED_TRACE(claim);
        Seen = 0;
        // Of all these claims just the one with the heroes "3", {} and {} contains "{},{}", so an
        // exception in any other claim still fails the test.
        ExpectedLog::AllowExceptions(claim.find("{},{}") != claim.npos);  // a hero without numbers
        Show(claim);
        TapOn(90);
        ASSERT_TRUE(IsDone());
        // The further frames would reveal a second callback.
        Frames(30);
        EXPECT_EQ(Seen, 1);
        EXPECT_TRUE(IsDone());
        Played.clear();
        Tap(Summary->ContinueButton->Host());
        EXPECT_EQ(Played, "hub ") << "in the frame that gets the release";
        Leave();
        Board->Host().SetActive(true);
    }
}

TEST_F(PanelGameSummaryTest, TheLootIsCountedOntoTheOldBalance) {
    Campaign->Gold = 550;
    // "sg" is the balance before the loot and "v" the gold won: 500 + 50 = 550, which the campaign
    // already holds. The bar therefore has to start at 500 and not at the campaign's own value.
    Summary->SetRewardsJSON({}, engine::Json::Parse(R"({"sg":500,"rws":{"main":{"v":50}}})"));
    EXPECT_FALSE(Summary->ShowResourcesBar()) << "what he has now, on the way there";
    Summary->Show();
    EXPECT_TRUE(InfoBarCampaign::Instance->Host().IsActive());
    int shown = 500;
    // 400 frames of 0.05 seconds give the count 20 seconds to finish. The number may stand still
    // but must not fall, and the first frame still shows the old balance.
    for (int i = 0; i < 400; ++i) {
        Frames(1, 0.05);
        const int gold = Util::ToInt(InfoBarCampaign::Instance->GoldCounter->Label->Text());
        EXPECT_GE(gold, shown) << "after " << i << " frames";
        if (i == 0) {
            EXPECT_EQ(gold, 500);
        }
        shown = gold;
    }
    EXPECT_EQ(shown, 550);
}

TEST_F(PanelGameSummaryTest, TheButtonNamesTheNextStepAndLeadsThere) {
    struct Case {
        const char *Claim, *Title, *Button, *Way;
    };
    // "conTitle" changes the title alone: button and way still follow the action. The word "HIDE"
    // leaves the title empty.
    for (const Case& one : std::initializer_list<Case>{
             {R"({"noLootScreen":1,"next":{"action":"level"}})", "To Next Stage", "Advance", "next41 "},
             {R"({"noLootScreen":1,"next":{"action":"area"}})", "Area Completed!", "Done", "map "},
             {R"({"noLootScreen":1,"next":{"action":"war"},"conTitle":"Home"})", "Home", "Done", "war "},
             {R"({"noLootScreen":1,"next":{"action":"level"},"conTitle":"HIDE"})", "", "Advance",
              "next41 "}}) {
        SCOPED_TRACE(one.Claim);
        Show(one.Claim);
        ASSERT_TRUE(IsDone());
        EXPECT_EQ(Summary->PanelContinueTitle->Text(), one.Title);
        EXPECT_EQ(Summary->ContinueButton->Host().GetBelow<engine::Label>()->Text(), one.Button);
        Played.clear();
        // The button does not accept a tap right after it appears, so the test waits before
        // tapping.
        Frames(20);
        for (int i = 0; i < 2; ++i) Tap(Summary->ContinueButton->Host());
        EXPECT_EQ(Played, one.Way) << "once for two taps";
        Leave();
    }
}

TEST_F(PanelGameSummaryTest, TapsThatHurryTheSummaryDoNotCloseIt) {
    Show(R"({"next":{"action":"area"},"rws":{"main":{"v":90}}})");
    TapOn(90);
    ASSERT_TRUE(IsDone());
    Played.clear();
    const engine::Object& button = Summary->ContinueButton->Host();
    // The last hurried tap and this one come right after each other. Without the short delay the
    // player would leave the summary before seeing the panel.
    Poke(glm::vec2(button.Transform().ToWorld({button.Rect()->Local().Center(), 0})));
    EXPECT_EQ(Played, "") << "it has just come under his finger";
    Frames(10);
    Tap(Summary->ContinueButton->Host());
    EXPECT_EQ(Played, "map ");
}

TEST_F(PanelGameSummaryTest, ThePlayerMayLeaveBetweenTwoBattles) {
    Show(R"({"noLootScreen":1,"next":{"action":"area"}})");
    EXPECT_FALSE(Summary->LeaveButton->Host().IsActive()) << "there is one way only";
    Leave();
    Show(R"({"noLootScreen":1,"next":{"action":"level"}})");
    Played.clear();
    Frames(20);
    // The first tap decides. Neither the second tap on the same button nor the one on the other
    // button may start another way.
    for (const auto& button : {Summary->LeaveButton, Summary->LeaveButton, Summary->ContinueButton})
        Tap(button->Host());
    EXPECT_EQ(Played, "old map ");
}

TEST_F(PanelGameSummaryTest, AnotherBattleShowsNothingOfTheLastOne) {
    Summary->SetRewardsJSON([this] { ++Seen; },
                            engine::Json::Parse(R"({"title":"Old","rws":{"main":{"v":9}}})"));
    // The rewards were handed over for the battle before. With another GameID they no longer
    // apply, so the title is the usual one and their callback is dropped.
    Game->GameID = 42;
    Summary->Show();
    Frames(15);
    EXPECT_TRUE(IsDone());
    EXPECT_EQ(Summary->Title->Text(), "Victory!");
    EXPECT_EQ(Seen, 0);
}

TEST_F(PanelGameSummaryTest, ADefeatBringsExperienceOnly) {
    // The status must be set before Show, which chooses between victory and defeat.
    Game->CurrentUser()->Status = UserStatus::Lose;
    Game->Type = GameType::Duel;
    Show(
        R"({"next":{"action":"area"},"war":{"me":{"scm":-12}},"xp":[{"h":"1|1|1|1|10|5|0|0|0|0|0"}],"rws":{"main":{"v":90}}})");
    EXPECT_EQ(Summary->Title->Text(), "Defeat!");
    // The "<" behind the number is the start of a tag, so this finds -12 as a complete number and
    // not as the beginning of a longer one.
    EXPECT_NE(Summary->LabelWarScore->Text().find("-12<"), std::string::npos);
    EXPECT_TRUE(Summary->PanelHeroXP->Host().IsActive());
    TapOn(20);
    EXPECT_TRUE(IsDone());
    // The claim holds 90 gold, but a loser gets no loot panel.
    EXPECT_FALSE(Summary->PanelLoot->Host().IsActive());
    Played.clear();
    Frames(20);
    Tap(Summary->ContinueButton->Host());
    EXPECT_EQ(Played, "old map ") << "without what it asks a winner";
}

TEST_F(PanelGameSummaryTest, ASummaryThatIsLeftEarlyDoesNotCallBack) {
    Show(R"({"xp":[{"h":"1|1|1|1|10|5|0|0|0|0|0"}]})");
    Leave();
    // These frames are long enough for an effect that was still running to call back.
    Frames(200);
    EXPECT_EQ(Seen, 0);
    EXPECT_FALSE(Summary->PanelHeroXP->Host().IsActive());
    EXPECT_FALSE(Summary->Game());
}

// A battle of area 6, fought by deck 1. Deck 2 is as valid; both have five cards, none of them of the hero's
// class.
class DeckSwitchTest : public SummaryTest {
  protected:
    void SetUp() override {
        SummaryTest::SetUp();
        Connect();
        const auto hero = std::make_shared<ServerHero>();
        hero->HeroID = 7;
        hero->Class = HeroClass::Mage;
        Campaign->Heroes.Set(7, hero);
        Campaign->DecksAvailable = 9;
        // Decks 1 and 2 both have hero 7. Deck 3 names no hero, so it is no choice. The count of 5
        // is set by hand, without any cards behind it.
        for (const char* record :
             {R"({"ID":1,"v":1,"hs":"7|0|0"})", R"({"ID":2,"v":1,"hs":"7|0|0"})", R"({"ID":3})"})
            Campaign->UpdateDeckFull(engine::Json::Parse(record))->CardCount = 5;
        // Battle, area and campaign have to agree on the area, or the rules for deck sizes set
        // here would not be found.
        Area->AreaID = Game->AreaID = Campaign->CurrentAreaID = 6;
        Area->AllowDeckSelect = true;
        Area->DeckSizeMin = 4;
        Area->DeckSizeMinPerHero = 2;
        Campaign->Areas.Set(6, Area);
        Game->CurrentUser()->DeckID = 1;
    }
    // Shows a summary whose next step is another level and tells whether the button for switching
    // decks is visible. A caller that asks again has to call Leave in between.
    bool MaySwitch(const std::string& heroes) {
        Show(R"({"noLootScreen":1,"next":{"action":"level"},"hIDs":)" + heroes + "}");
        return Summary->ContinueDeckSwitchButton->Host().IsActiveInTree();
    }
    std::shared_ptr<ServerArea> Area = std::make_shared<ServerArea>();
};

TEST_F(DeckSwitchTest, AnotherDeckFightsTheNextBattle) {
    // The -1 beside hero 7 does not stand in the way of a switch.
    ASSERT_TRUE(MaySwitch("[7,-1]"));
    // The first round opens the choice of decks and goes back, the second leaves it open for the
    // steps below. Coming back shows the summary again, yet its callback must not run a second
    // time.
    for (const bool looksOnly : {true, false}) {
        Tap(Summary->ContinueDeckSwitchButton->Host());
        Frames(15);
        if (looksOnly) Summary->PanelDeckSelect->ClickBack();
        Frames(15);
    }
    EXPECT_EQ(Seen, 1) << "the rewards do not come again";
    EXPECT_NE(Summary->SwitchDeckSelectorText->Text().find("Deck of 4+ cards required, 2 per hero."),
              std::string::npos);
    Tap(Summary->SwitchDeckSelector->Decks[1]->Host());
    Frames(10);
    // Five cards are enough for the minimum of 4, but none is of the hero's class, which falls
    // short of 2 per hero. The player is asked first, and the deck is sent after he agrees.
    EXPECT_EQ(MessageBox::Instance->Title->Text(), "Deck Size");
    EXPECT_FALSE(Sent("deckID", "2"));
    MessageBox::Instance->ClickOK();
    Frames(15);
    EXPECT_TRUE(Sent("deckID", "2"));
}

TEST_F(DeckSwitchTest, IsOfferedWhereThereIsAChoice) {
    // The decks hold hero 7 alone, so none of them matches a battle fought by 7 and 8.
    EXPECT_FALSE(MaySwitch("[7,8]")) << "another company has fought";
    for (const bool allowed : {true, false}) {
        Leave();
        Area->AllowDeckSelect = allowed;
        EXPECT_EQ(MaySwitch("[7]"), allowed);
    }
}

TEST_F(DeckSwitchTest, ALessonInTheDeckEditorComesBeforeTheNextBattle) {
    // Stands in for the lessons and reports whatever task a case puts into Due. It lives on the
    // stack, so it has to be withdrawn at the end of the test.
    struct Guide : Lessons {
        Task WaitsInDeckEditor(const ServerDeck&) const override { return Due; }
        Task Due = Task::None;
    } guide;
    Lessons::Use(&guide);
    using enum Lessons::Task;
    struct Case {
        Lessons::Task Due;
        bool NewCards, NewGear;
        const char* Title;
    };
    // A lesson that is due comes before the deck's own marks and locks the continue button. New
    // gear alone changes the title but locks nothing, and new cards alone just light the star.
    // With Cards due and both marks set, the title speaks of the cards.
    for (const Case& one : {Case{None, false, false, "To Next Stage"},
                            {None, true, false, "To Next Stage"},
                            {None, true, true, "Equip your new gear"},
                            {Cards, false, false, "Add your new cards to the deck first"},
                            {Cards, true, true, "Add your new cards to the deck first"},
                            {Gear, false, false, "Equip your new gear first"},
                            {Gear, true, true, "Equip your new gear first"}}) {
        Leave();
        // Lesson and marks have to be set before the summary is shown, because title and button
        // are checked right after it.
        guide.Due = one.Due;
        Campaign->Decks.Get(1)->NewCards = one.NewCards;
        Campaign->Decks.Get(1)->NewEquipment = one.NewGear;
        Show(R"({"noLootScreen":1,"next":{"action":"level"},"hIDs":[7]})");
        EXPECT_EQ(Summary->PanelContinueTitle->Text(), one.Title);
        EXPECT_EQ(Summary->ContinueButton->Interactable(), one.Due == None) << one.Title;
        EXPECT_EQ(Summary->ContinueDeckEditStar->IsActive(), one.Due != None || one.NewCards || one.NewGear);
    }
    Leave();
    // The lesson for the gear is still due from the last case, and even so "conTitle" replaces its
    // title.
    Show(R"({"noLootScreen":1,"next":{"action":"level"},"hIDs":[7],"conTitle":"Home"})");
    EXPECT_EQ(Summary->PanelContinueTitle->Text(), "Home") << "the server has the last word";
    Lessons::Forget(guide);
}
