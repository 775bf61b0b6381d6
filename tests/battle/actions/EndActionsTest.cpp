/*
 * Plays the two actions that end a battle, "eg" and "egf", and follows them through banner, tips,
 * claim, summary and the way out. The twins write down what the player would see, and Shown()
 * returns what has been added since it was last read. OpenSummary and OpenPanel also keep the
 * callbacks, so that a test decides when the player completes, retries or goes on. An "egf" that
 * is not cut short asks the server for the loot before its summary and reports afterwards that it
 * was seen; "eg" shows its summary without a claim.
 */
#include "ActionTest.h"
#include "state/battles/ServerGameUser.h"
#include "state/campaign/ServerArea.h"
#include "state/upward/CurrencyBar.h"

namespace {

// Keeps the summary open until the test completes it.
struct OpenSummary : Twins::Exits {
    Callback Completed{};
    // The claim is written only if there is one: "summary" alone means that no loot came, while
    // loot gives a line such as summary {"sg":40}.
    void ShowSummary(const engine::Json& claim, Callback completed) override {
        Twins::Tell("summary" + (claim ? " " + claim.ToCompact() : ""));
        Completed = std::move(completed);
    }
    void EditDeck(int32_t deckID, int32_t gameID, const std::vector<int32_t>&) override {
        Twins::Tell(fmt::format("deck {} after {}", deckID, gameID));
    }
};
// Both questions put their main answer into Tapped, so it belongs to the question asked last.
// ModifyDeck is set only by the continue panel.
struct OpenPanel : Twins::Panel {
    Callback Tapped{}, ModifyDeck{};
    void ShowLoadRewardsRetry(const std::string& text, Callback retry) override {
        Twins::Tell("retry? " + text);
        Tapped = std::move(retry);
    }
    void ShowContinuePanel(Callback goOn, Callback modifyDeck) override {
        Twins::Tell("continue?");
        Tapped = std::move(goOn);
        ModifyDeck = std::move(modifyDeck);
    }
};

}  // namespace

class EndActionsTest : public ActionTest {
  protected:
    // The player's status: "w" won, "l" lost, "a" active.
    static std::string Users(const std::string& status) {
        return R"("us":{"55":"55|0|f|)" + status + R"(||0|5|45|0|0|3|1|1|7"})";
    }
    // Waits until the request for the loot is out and returns what was shown up to then. This also
    // empties the record, so the next Shown() starts with what follows the claim.
    std::string Claim() {
        Wait([&] { return Sent("a", "claim"); });
        return Shown();
    }

    OpenSummary Summary{};
    OpenPanel Screen{};
};

TEST_F(EndActionsTest, ABannerShowsTheOutcomeBeforeTheSummary) {
    struct Case {
        std::string Code{}, Keys{}, Status{}, Banner{};
    };
    // The title "expire" is a reason and not a text if the battle is lost: "eg" then speaks of a
    // defeat and "egf" of the time. In a won "egf" it is shown like any other title. A player who
    // is still active and has no title gets question marks.
    for (const auto& [code, keys, status, banner] :
         {Case{"eg", "", "w", "Victory! / You have defeated the enemy!"},
          Case{"eg", R"("title":"Across",)", "w", "Across / Level completed"},
          Case{"eg", R"("title":"Across","stitle":"Wet",)", "w", "Across / Wet"},
          Case{"eg", R"("title":"expire",)", "l", "Defeat! / Your forces lost to the enemy..."},
          Case{"eg", "", "a", "? / ?"}, Case{"egf", R"("title":"expire",)", "w", "expire / Level completed"},
          Case{"egf", R"("title":"expire",)", "l", "Time's up! / You did not finish the battle in time..."},
          Case{"egf", "", "l", "Defeat! / Your forces lost to the enemy..."}}) {
        SCOPED_TRACE(banner);
        // An ending completes the game, so each case needs a fresh battle.
        Load(Recorded("skirmish")["load"]);
        Begin(R"({"t":")" + code + R"(","nt":9,)" + keys + Users(status) + "}");
        Frames(2);
        EXPECT_EQ(Shown(), banner + "\n");
        EXPECT_EQ(Board->Game()->Status, GameStatus::Completed);
        EXPECT_EQ(Board->Game()->Turn, 9);
        // Here "egf" goes on to claim its loot, which this test does not answer, so there is no
        // summary to wait for.
        if (code == "egf") continue;
        Wait([&] { return !Board->PerformingActions(); });
        EXPECT_EQ(Shown(), "summary\n");
    }
}

TEST_F(EndActionsTest, ABattleThatEndsCannotBeGivenUp) {
    for (const char* ending : {R"({"t":"eg"})", R"({"t":"egf"})"}) {
        Load(Recorded("skirmish")["load"]);
        EXPECT_TRUE(Board->Link.MayBeGivenUp());
        // The ending stands behind another action. That it has arrived is enough to forbid giving
        // up, before its own turn comes.
        Begin(R"({"t":"nw","dtn":5},)" + std::string(ending));
        EXPECT_FALSE(Board->Link.MayBeGivenUp()) << ending;
    }
}

TEST_F(EndActionsTest, TipsComeBeforeTheSummaryAndBeforeTheClaim) {
    EXPECT_NEAR(Play(R"({"t":"eg","ncom":1,"tips":["Duck","Run"]})"), 1, 0.3);
    EXPECT_EQ(Shown(), "tips Duck, Run\nsummary\n");

    // Keeps the tips open: the claim must not be sent until the player has read them, even after
    // 60 frames.
    struct : Twins::Boxes {
        Callback Read{};
        void ShowTips(const std::vector<std::string>&, Callback done) override { Read = std::move(done); }
    } tips;
    Begin(R"({"t":"egf","ncom":1,"tips":["Duck"]})");
    Frames(60);
    EXPECT_FALSE(Sent("a", "claim"));
    tips.Read();
    Frames(2);
    EXPECT_TRUE(Sent("a", "claim"));
}

TEST_F(EndActionsTest, LootIsClaimedUntilItComesThenTheServerHearsOnceThatItWasSeen) {
    Begin(R"({"t":"egf","bid":7,)" + Users("w") + "}");
    EXPECT_EQ(Claim(), "Victory! / You have defeated the enemy!\n");
    EXPECT_EQ(Connector->Sent.back()->QueryValues().Get("gameid"), "41");
    EXPECT_EQ(Connector->Sent.back()->QueryValues().Get("t"), "game");
    Frames(25);
    EXPECT_EQ(Shown(), "load Collecting\nthe loot...\n");

    // An error and an answer without a "claim" are treated alike: the player is asked to retry,
    // and a tap brings back the loading text and a new request.
    for (const char* refusal : {R"({"error":"7","errorShow":1})", R"({"news":1})"}) {
        Answer(refusal);
        EXPECT_EQ(Shown(), "retry? Failed to\ncollect loot.\n");
        Screen.Tapped();
        EXPECT_EQ(Shown(), "load Collecting\nthe loot...\n");
    }
    Answer(R"({"claim":{"sg":40}})");
    EXPECT_EQ(Shown(), "summary {\"sg\":40}\n");

    const auto completed = Summary.Completed;
    const size_t before = Connector->Sent.size();
    // Completing twice must add a single request, so the count grows by one and not by two.
    completed(), completed();
    EXPECT_EQ(Connector->Sent.size(), before + 1) << "once";
    EXPECT_EQ(LastAnswer(), "t=egf blockid=7 clientResponse=claimOK");
    // The action is over only when the server has answered the report.
    Answer(R"({"actions":[]})");
    EXPECT_FALSE(Board->PerformingActions());
    EXPECT_EQ(Shown(), "");
}

TEST_F(EndActionsTest, LootThatComesAfterThePlayerHasLeftIsCountedOnTheBar) {
    struct Bar : CurrencyBar {
        int Counts = 0;
        void RefreshCurrencies() override { ++Counts; }
    } bar;
    Begin(R"({"t":"egf","bid":7})");
    Claim();
    // The bar is a local object, so it is taken out of use again before the test ends. Otherwise
    // the pointer would outlive it.
    CurrencyBar::Use(&bar);
    Board->LeaveGame([] {});
    Frames(2);
    // The answer comes after the battle has been left. It refreshes the currencies once, but opens
    // no summary.
    Answer(R"({"claim":{"sg":40}})");
    EXPECT_EQ(bar.Counts, 1);
    EXPECT_EQ(Shown(), "");
    CurrencyBar::Use(nullptr);
}

TEST_F(EndActionsTest, ARefusedCompletionDoesNotShowTheSummaryAgain) {
    Begin(R"({"t":"egf","bid":7})");
    Claim();
    AnswerRequests();
    // Drops what was shown so far, so that a second summary would be noticed below.
    Shown();
    Summary.Completed();
    const size_t first = Connector->Sent.size();
    // The first refusal is not shown, as the client tries again by itself. Only the second one is
    // reported to the player.
    Answer(R"({"error":"7","errorShow":1})");
    // The client sends the refused request once more by itself.
    Wait([&] { return Connector->Sent.size() > first; });
    Answer(R"({"error":"7","errorShow":1})");
    EXPECT_EQ(Shown(), "failed: Game Completion Failed\n");
    Frames(3);
    EXPECT_EQ(Shown(), "");
}

TEST_F(EndActionsTest, AfterItsTimeLimitAnEndingShowsTheSummaryAndSendsNothing) {
    for (const char* code : {"eg", "egf"}) {
        // The doubled braces are how fmt writes a single one.
        Play(fmt::format(R"({{"t":"{}","ncom":1,"dtn":0.5}})", code));
        EXPECT_EQ(Shown(), "summary\n") << code;
        Frames(50);
        EXPECT_FALSE(Sent("a", "claim")) << "it is over";
    }
    // This time the loot has come and the summary is open when the limit runs out. Completing it
    // afterwards must send nothing, as the action is already over.
    Begin(R"({"t":"egf","bid":7,"dtn":9})");
    Claim();
    AnswerRequests();
    Wait([&] { return !Board->PerformingActions(); });
    const size_t before = Connector->Sent.size();
    Summary.Completed();
    EXPECT_EQ(Connector->Sent.size(), before);
}

TEST_F(EndActionsTest, EndingsThatLeaveOrSkipShowNoSummary) {
    struct Case {
        std::string Element{}, Shown{};
        double Seconds = 0;
    };
    // The time tells whether something was shown on the way out: an expired battle holds its
    // banner for about 4 seconds, while the plain exits take none. In each case the level must be
    // unloaded at the end.
    for (const auto& [element, shown, seconds] :
         {Case{R"({"t":"eg","leave":1,"reason":"bored"})", "map\n", 0},
          Case{R"({"t":"eg","leave":1,"reason":"expire"})",
               "Time's up! / The area timer has expired...\nmap\n", 4},
          Case{R"({"t":"eg","skip":1,"gid":40})", "next battle after 40\n", 0},
          Case{R"({"t":"egf","leave":1})", "map\n", 0},
          Case{R"({"t":"egf","skip":1,"gid":40,"ncards":0})", "next battle after 40\n", 0},
          Case{R"({"t":"egf","testGame":1,"ncom":1})", "hub\n", 3}}) {
        SCOPED_TRACE(element);
        Load(Recorded("skirmish")["load"]);
        EXPECT_NEAR(Play(element), seconds, 0.3);
        EXPECT_EQ(Shown(), shown);
        EXPECT_FALSE(Board->IsLevelLoaded());
    }
}

TEST_F(EndActionsTest, BeforeTheNextBattleThePlayerMayChangeHisDeck) {
    // With "ncards" above 0 the player is asked first. The same action with 0 goes straight on, as
    // the test before shows.
    const std::string element = R"({"t":"egf","skip":1,"gid":40,"ncards":2})";
    Begin(element);
    EXPECT_EQ(Shown(), "continue?\n");
    Screen.Tapped = nullptr;  // the panel clears it, too, once a button is tapped
    Screen.ModifyDeck();
    Frames(3);
    EXPECT_EQ(Shown(), fmt::format("deck {} after 41\n", Board->Game()->CurrentUser()->DeckID));

    Load(Recorded("skirmish")["load"]);
    Begin(element);
    Screen.Tapped();
    EXPECT_EQ(Shown(), "continue?\nnext battle after 40\n");
}

TEST_F(EndActionsTest, NewAreasAreOpenAsSoonAsTheActionIsRead) {
    Campaign->Areas.Set(3, std::make_shared<ServerArea>());
    for (const char* code : {"eg", "egf"}) {
        // Sets both areas back, so that the second code cannot pass on what the first one has
        // changed.
        Campaign->Areas[3]->Explored = 0;
        Campaign->Areas.Remove(4);
        // The action is only read and not played: the areas must not depend on whether the ending
        // is ever shown.
        Read(fmt::format(R"({{"t":"{}","next":{{"areaCpl":{{"3":60}},"newAreas":[{{"ID":4}}]}}}})", code));
        EXPECT_EQ(Campaign->Areas[3]->Explored, 60);
        EXPECT_TRUE(Campaign->GetArea(4) && Campaign->GetArea(4)->New);
    }
    Begin(R"({"t":"egf","p":"completed","skip":1})");
    Frames(30);
    EXPECT_EQ(Shown(), "") << "the player has seen all of it";
}
