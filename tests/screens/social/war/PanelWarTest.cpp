/*
 * Plays the war panel from the player's side and from the server's side at once. A raid passes
 * through four steps: ClickAttack asks for opponents, Answer delivers the list, ClickOpponent
 * picks a user and PickDeck sends the request that Raid turns into text. Frames has to run between
 * the steps, because replies and changes of screen take effect in later frames. The tests read
 * labels, visible parts and the number of requests, starting from the player, cards and rations
 * that the fixture's SetUp prepares.
 */
#include "WarScreenTest.h"
#include "engine/animation/Animator.h"
#include "gui/boxes/MessageBox.h"
#include "gui/boxes/MessageBoxPay.h"
#include "gui/buttons/GUIButton.h"
#include "gui/counters/GUICounter.h"
#include "screens/social/chat/ModalChatPanel.h"
#include "screens/social/war/Opponent.h"

namespace {

class PanelWarTest : public WarScreenTest {
  protected:
    // Two contrasting opponents. Ben has rank 0, no gold, no win points, a clan, and a name with
    // markup in it; Cat has a rank, gold and win points but no clan. Ben comes first here, yet Cat
    // is shown in the first row.
    static constexpr const char* Found = R"({"oppo":{"ttl":200,"us":[
        {"uid":9,"un":"<size=900>Ben","cn":"Owls","di":"moor","dsh":7,"r":2,"x":{"rank":0,"gold":0}},
        {"uid":8,"un":"Cat","di":"moor","dsh":4,"r":1,"x":{"rank":41,"gold":30,"win":12}}]}})";

    static std::vector<Opponent*> Rows() { return Panel().OpponentList->GetAllBelow<Opponent>(); }
    static bool AreRevealed() { return Panel().OpponentAnimator->GetBool("ShowOpponents"); }
    void FindOpponents() {
        Panel().ClickAttack();
        Frames(10);
        Answer(Found);
        Frames(40);
        ASSERT_EQ(Rows().size(), 2u);
    }
    // This name hides the one in the base class, so the call needs its HubTest prefix.
    void Refuse() { HubTest::Refuse(R"({"error":"WAR","errortext":"no"})"); }
    // Needs a raid that was really sent, since the package is used without a check. A test that
    // expects no raid compares Sent with nullptr instead.
    std::string Raid() const {
        const VanePackage* raid = Sent("a", "war");
        const auto& values = raid->QueryValues();
        return fmt::format("{} {} with {}", values.Get("type"), values.Get("userID"), values.Get("deckID"));
    }
};

TEST_F(PanelWarTest, ShowsThePlayersRankScoreWinsAndStash) {
    EXPECT_EQ(Panel().RankCounterLabel->Text(), "Not\nRanked");
    EXPECT_EQ(Panel().ScoreCounterLabel->Text(), "-");
    EXPECT_EQ(Panel().StashCounter->Value(), 70);
    EXPECT_TRUE(Panel().StashButton->IsInteractable());
    TellKeep(R"({"wRank":1200,"wScore":7,"wAWins":5,"wLvl":40})");
    // The keep has changed behind the panel, and ShowMain writes the labels anew. This message has
    // no wGold, so the stash button is locked and a text takes the place of the counter.
    Panel().ShowMain();
    EXPECT_EQ(Panel().RankCounterLabel->Text(), "#1.200");
    EXPECT_EQ(Panel().AttacksCounterLabel->Text(), "5\n<size=-20>Wins");
    EXPECT_FALSE(Shows(Panel().StashLabelContainer));
    EXPECT_TRUE(Shows(Panel().StashAltTextLabel));
    EXPECT_FALSE(Panel().StashButton->IsInteractable());
}

TEST_F(PanelWarTest, WithoutRationsARefillIsOfferedWhileOneIsLeft) {
    const struct {
        int32_t Rations, Refills;
        const char *Shown, *Cost;
        bool Attack, Restock, None;
    } cases[] = {{3, 2, "3/3", "Cost: 1", true, false, false},
                 {0, 1, "<#900>0/3</color>", "<#900>Cost: 1</color>\n", false, true, false},
                 {0, 0, "<#900>0/3</color>", "<#900>Cost: 1</color>\n", false, false, true}};
    for (const auto& expected : cases) {
        SetRations(expected.Rations, expected.Refills);
        // Called directly, so that the labels change without waiting for the next second.
        Panel().OnTimerEachSecond();
        EXPECT_EQ(Panel().LabelAttacks->Text(), expected.Shown);
        // The beginning is enough here: in the two cases without rations, more text may follow the
        // line break.
        EXPECT_TRUE(Panel().LabelAttacksTimer->Text().starts_with(expected.Cost));
        EXPECT_EQ(Shows(Panel().ButtonAttack), expected.Attack) << expected.Refills;
        EXPECT_EQ(Shows(Panel().ButtonRestock), expected.Restock) << expected.Refills;
        EXPECT_EQ(Shows(Panel().LabelNoRestock), expected.None) << expected.Refills;
    }
}

// ---- raids ------------------------------------------------------------------------------------------------

TEST_F(PanelWarTest, OpponentsAreRequestedAgainOnlyWhenTheListIsOld) {
    FindOpponents();
    EXPECT_TRUE(AreRevealed());
    EXPECT_EQ(Asked("find"), 1);
    const Opponent &cat = *Rows()[0], &ben = *Rows()[1];
    // The server counts ranks from zero, so 41 is shown as #42.
    EXPECT_EQ(cat.RankLabel->Text() + cat.StrengthLabel->Text(), "#42Lvl 4");
    EXPECT_TRUE(Shows(cat.WinPointsLabel) && Shows(cat.GoldContainer) && !Shows(cat.ClanLabel));
    EXPECT_TRUE(!Shows(ben.WinPointsLabel) && !Shows(ben.GoldContainer) && Shows(ben.ClanLabel));
    EXPECT_EQ(ben.UsernameLabel->Text(), Util::Foreign("<size=900>Ben"));
    // Leaves the list and comes back while it is still locked: the same opponents show without a
    // second request.
    Panel().Show();
    Panel().PanelOpponentSelect->Hide();
    Frames(20);
    Panel().ClickAttack();
    Frames(10);
    EXPECT_EQ(Asked("find"), 1);
    EXPECT_TRUE(AreRevealed());
    Frames(2000);
    EXPECT_EQ(Asked("find"), 2) << "the lock has ended";
    EXPECT_FALSE(AreRevealed());
    // Two searches are out by now. Each refusal leads to one more within 15 frames, so the count
    // runs from 3 to 6.
    for (int searches = 3; searches < 7; ++searches) {
        Refuse();
        Frames(15);
        EXPECT_EQ(Asked("find"), searches) << "a refused search is repeated";
    }
}

TEST_F(PanelWarTest, DuringABattleABoxPreventsTheChoiceOfAnOpponent) {
    Campaign->UpdateFromJSON(engine::Json::Parse(R"({"gameID":12})"), false);
    Rules->OneBattle = true;
    // Both ways into a raid have to stop at the box, before opponents are requested or a deck can
    // be chosen.
    for (const auto begin : {&PanelWar::ClickAttack, &PanelWar::SaveAndSelectDeckForTestRaidOnSelf}) {
        (Panel().*begin)();
        Frames(10);
        EXPECT_TRUE(MessageBox::Instance->IsVisible());
        EXPECT_EQ(Asked("find"), 0);
        EXPECT_FALSE(Panel().PanelOpponentSelect->IsVisible() || Panel().PanelDeckSelect->IsVisible());
        // Closed again, so that the second way has to open the box itself.
        MessageBox::Instance->Hide();
        Frames(10);
    }
    Rules->OneBattle = false;
    FindOpponents();  // without this rule, a raid may begin during another battle
}

TEST_F(PanelWarTest, ATapDuringTheRevealChoosesTheOpponent) {
    Panel().ClickAttack();
    Frames(10);
    Answer(Found);
    // FindOpponents would wait 40 frames; after 12 the rows are still being revealed, and the tap
    // must count already.
    Frames(12);
    Panel().ClickOpponent(9);
    Frames(40);
    PickDeck(2);
    EXPECT_EQ(Raid(), "start 9 with 2");
}

TEST_F(PanelWarTest, WithoutAnOpponentNoRaidBegins) {
    Panel().ClickOpponent(0);
    Frames(10);
    // The choice of a deck is still on screen, but user 0 is no opponent. The tap on a deck sends
    // nothing and the player stays where he is.
    PickDeck(2);
    EXPECT_EQ(Sent("a", "war"), nullptr);
    EXPECT_EQ(Current(), "PanelDeckSelect");
}

TEST_F(PanelWarTest, ATestRaidCanBeginOnAnyScreenAndClosesTheChat) {
    // Puts another screen in front, so that the test raid does not start from the war panel.
    Panel().ParentScreen->Host().Find("Menu")->Get<GUIScreen>()->Show();
    Frames(10);
    ModalChatPanel& chat = *ModalChatPanel::Instance;
    chat.Show();
    Panel().SelectDeckForTest(77);
    EXPECT_FALSE(chat.Host().IsActive()) << "the battle would wait for it";
    Frames(10);
    EXPECT_NE(Panel().DeckSelectText->Text().find("Test Raid"), std::string::npos);
    PickDeck(1);
    EXPECT_EQ(Raid(), "startTest 77 with 1");
}

TEST_F(PanelWarTest, AfterAFailedSearchForNewOpponentsTheOldOnesShowAgain) {
    FindOpponents();
    Panel().ClickRedraw();
    // The second tap comes while the first request is out and must not pay again: one free search
    // and one paid search make two.
    Panel().ClickRedraw();
    EXPECT_EQ(Asked("find"), 2);
    EXPECT_EQ(Sent("type", "find")->QueryValues().Get("pay"), "1");
    EXPECT_FALSE(AreRevealed());
    // A clear refusal means that nothing was bought, so the old rows return without another
    // request.
    Refuse();
    Frames(3);
    EXPECT_TRUE(AreRevealed());
    EXPECT_EQ(Rows().size(), 2u);

    Panel().ClickRedraw();
    Answer("half a rep");  // the player may have paid for new opponents
    Frames(3);
    EXPECT_EQ(Asked("find"), 3);
    // Replies to what the client asks after the broken answer. The search that follows carries no
    // pay, so the player is not charged a second time.
    AnswerWithoutNews();
    Frames(20);
    EXPECT_EQ(Asked("find"), 4) << "the server says which list counts";
    EXPECT_EQ(Sent("type", "find")->QueryValues().Get("pay"), "");

    Rules->RedrawOpponentsGems = 5;
    Campaign->Gold2 = 4;
    Panel().ClickRedraw();
    // The whole price of 5 is reported, not the one gem that is lacking.
    EXPECT_EQ(Missing, 5);
}

TEST_F(PanelWarTest, OpponentsThatComeAfterTheScreenHasEndedAreIgnored) {
    Panel().ClickAttack();
    Frames(10);
    // The request is still out when its panel goes, so the reply finds nobody who could show it.
    engine::Destroy(Panel().Host());
    Frames(3);  // the memory is free now
    Answer(Found);
    Frames(40);
    EXPECT_EQ(Asked("find"), 1);
}

TEST_F(PanelWarTest, ARefillIsBoughtOnceAndItsBoxClosesWhenTheRationsCome) {
    SetRations(0, 1);
    Panel().ClickAttack();
    MessageBoxPay& box = *MessageBoxPay::Instance;
    // With one of two refills left, this is the second one of the day, and its price is the second
    // in the list {3, 5}. The text joins the price 5 and "1/2 refills left today."
    EXPECT_EQ(box.GemCost->Text() + box.LabelLowerText->Text(), "51/2 refills left today.");
    Campaign->Gold2 = 4;
    box.ClickOK();
    EXPECT_EQ(Missing, 5);
    Campaign->Gold2 = 10;
    box.ClickOK();
    // A double tap: the request is already on its way, so the count stays at one.
    box.ClickOK();
    EXPECT_EQ(Asked("refill"), 1);
    Refuse();
    Frames(3);
    // After a refusal the box stays open for another try, which sends request number two.
    EXPECT_TRUE(box.Host().IsActive());
    box.ClickOK();
    EXPECT_EQ(Asked("refill"), 2);
    // The reply itself brings no news, so the test sets the new rations before it answers.
    SetRations(3, 0);
    AnswerWithoutNews();
    Frames(5);
    EXPECT_FALSE(box.Host().IsActive());
    EXPECT_TRUE(Shows(Panel().ButtonAttack));
}

}  // namespace
