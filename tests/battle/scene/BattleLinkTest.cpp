/*
 * Checks how the board talks to the server: what it sends for orders and choices, and what it does
 * with answers, refusals and expiry. Order plays its action at once and waits for the answer,
 * which confirms or undoes it; Choose replies to an action that is already running, such as ask.
 * Answer and Refuse play the server's part. Boxes keeps the text shown to the player, and Exits
 * counts the reloads without loading, so a test calls Board->Fill where the new battle would come
 * in.
 */
#include "NoBoard.h"
#include "battle/board/BattleExits.h"
#include "foundation/text/Util.h"
#include "net/boxes/NetBoxes.h"

class BattleLinkTest : public TurnTest<NoBoard> {
  protected:
    struct Boxes : NetBoxes {
        std::string Text{}, Banner{};
        void ShowMessage(const Message& message) override { Text = message.Title + ": " + message.Text; }
        void ShowConnectionError(const std::string& text) override { Banner = text; }
    };
    struct Exits : BattleExits {
        int Reloads = 0;
        void ReloadBattle(int32_t) override { ++Reloads; }
    };
    void SetUp() override {
        TurnTest::SetUp();
        NetBoxes::Use(&Shown);
        BattleExits::Use(&Ways);
    }
    void TearDown() override {
        TurnTest::TearDown();
        NetBoxes::Forget(Shown);
        BattleExits::Forget(Ways);
    }
    // Sends a choice that the running action offers.
    void Choose(std::function<void(VanePackage&)> failed = {}, OrderKind kind = OrderKind::Move) {
        TestAction& choice = ClientAction::CreateAction<TestAction>();
        choice.Parameters = {{"t", "nd"}, {"oc", "2"}};
        Board->Link.QueueClientActions(choice, std::move(failed), kind);
    }
    void Refuse() { Answer(R"({"error":"7","errortext":"no","errorShow":1})"); }

    Boxes Shown{};
    Exits Ways{};
};

TEST_F(BattleLinkTest, AnOrderPlaysAtOnceAndGoesOnWithTheAnswer) {
    Order("atk");
    Order("mv");  // ignored: the first order is still under way
    EXPECT_EQ(Happened(), "atk? ");
    ASSERT_NE(Sent("A0t", "atk"), nullptr);
    EXPECT_EQ(Sent("A0t", "mv"), nullptr);
    EXPECT_TRUE(Sent("A0t", "atk")->HasNumber());
    EXPECT_EQ(engine::Object::FindActive("Action"), &Board->Host().Find("Actions Container")->Child(0)[0]);

    // The answer names atk again, so the order goes on as "atk ", and dmg follows it.
    Answer(R"({"actions":[{"t":"atk"},{"t":"dmg"}]})");
    Frames(5);
    EXPECT_EQ(Happened(), "atk dmg ");
    Order("mv");
    EXPECT_EQ(Happened(), "mv? ");
}

TEST_F(BattleLinkTest, ARefusedOrderIsUndoneAndTheNextOneIsTaken) {
    Order();
    Refuse();
    EXPECT_EQ(Happened(), "mv? undone ");
    EXPECT_EQ(Shown.Banner, "Combat Action Failed: no");
    Order("atk");
    EXPECT_EQ(Happened(), "atk? ");
}

TEST_F(BattleLinkTest, AnUnreadableAnswerLoadsTheBattleAgain) {
    Order();
    Answer("half an ans");
    EXPECT_EQ(Happened(), "mv? ") << "nobody knows whether it was carried out";
    EXPECT_EQ(Ways.Reloads, 1);
    // Fill stands for the load that Exits has merely counted; the board can then take new actions.
    Board->Fill(Game);
    Play(R"({"t":"ask","s":-1})");
    Choose([](VanePackage&) { Played += "refused "; });
    Answer("half an ans");
    EXPECT_EQ(Happened(), "ask ");
    EXPECT_EQ(Ways.Reloads, 2);
}

TEST_F(BattleLinkTest, ARepeatedRefusalLoadsTheBattleAgainOnlyAfterAnOrderHasSucceeded) {
    // The returned text tells two ways apart: "mv? " alone means that a reload was asked for, "mv?
    // undone " that the board was kept.
    const auto order = [this](const std::string& reason) {
        Board->Fill(Game);
        Order();
        Answer(R"({"error":"GAMESYNC","errorShow":1,"errortext":")" + reason + "\"}");
        return Happened();
    };
    // The same reason on the same board right after a reload is not worth another one; a new
    // reason is, and so is the old one after a successful order.
    EXPECT_EQ(order("It waits"), "mv? ");
    EXPECT_EQ(Ways.Reloads, 1);
    EXPECT_EQ(order("It waits"), "mv? undone ") << "the new board is no better";
    EXPECT_EQ(order("It is over"), "mv? ");
    EXPECT_EQ(Ways.Reloads, 2);
    Board->Fill(Game);
    Order();
    Answer(R"({"actions":[{"t":"mv"}]})");
    Frames(5);
    Happened();
    EXPECT_EQ(order("It is over"), "mv? ") << "it has gone well in between";
}

// The player plays the same battle on another device, too.
TEST_F(BattleLinkTest, ARefusalReloadsOnlyABoardThatHasChangedSinceTheLastLoad) {
    // The reason stays the same, so the board's text decides: a, b and c load once each, and the
    // second b leaves the count at 2.
    for (const auto& [board, reloads] : {std::pair("a", 1), {"b", 2}, {"b", 2}, {"c", 3}}) {
        Board->Fill(Game);
        Board->State.Readable = board;
        Order();
        Answer(R"({"error":"GAMESYNC","errorShow":1,"errortext":"It waits"})");
        EXPECT_EQ(Ways.Reloads, reloads) << board;
    }
}

// Some servers never report that the client's board differs from theirs.
TEST_F(BattleLinkTest, TwoRefusedOrdersInARowLoadTheBattleAgain) {
    // Without GAMESYNC the first refusal loads nothing and the second in a row does; after Fill,
    // three more add nothing.
    for (const int reloads : {0, 1}) {
        Order();
        Refuse();
        EXPECT_EQ(Ways.Reloads, reloads);
        EXPECT_EQ(Shown.Banner, "Combat Action Failed: no");
    }
    Board->Fill(Game);
    for (int i = 0; i < 3; ++i) {
        Order();
        Refuse();
    }
    EXPECT_EQ(Ways.Reloads, 1) << "the new board is no better";
}

// The player was told "No targets in range", and has tried it all the same.
TEST_F(BattleLinkTest, ExpectedRefusalsLeaveTheBattleAsItIs) {
    struct Doubtful : TestOrder {
        bool MayBeRefused() const override { return true; }
    };
    for (int i = 0; i < 3; ++i) {
        Board->SendClientActions(ClientAction::CreateAction<Doubtful>());
        Refuse();
        EXPECT_EQ(std::exchange(Shown.Banner, ""), "Combat Action Failed: no");
    }
    EXPECT_EQ(Ways.Reloads, 0);
}

TEST_F(BattleLinkTest, AnAnswerWithoutTheOrderUndoesIt) {
    for (const auto* answer : {R"({"carriedOut":1})", R"({"actions":[]})"}) {
        Order();
        Answer(answer);
        Frames(5);
        EXPECT_EQ(Happened(), "mv? undone ");
        EXPECT_FALSE(Board->PerformingActions());
    }
}

TEST_F(BattleLinkTest, ALongWaitForTheAnswerToAnOrderIsShown) {
    // This order plays nothing by itself, so the player would see no sign of it: four frames are
    // too early for the fader, six are enough.
    TestAction& order = ClientAction::CreateAction<TestAction>();
    order.Parameters = {{"t", "kill"}};
    Board->SendClientActions(order);
    Frames(4);
    EXPECT_FALSE(Screen.Fader);
    Frames(2);
    EXPECT_TRUE(Screen.Fader) << "half a second without an answer";
    Answer(R"({"actions":[{"t":"a"}]})");
    EXPECT_FALSE(Screen.Fader);
    EXPECT_EQ(Happened(), "a ");
}

TEST_F(BattleLinkTest, TheAnswerToAChoicePlaysAfterTheQueuedActions) {
    Choose();
    EXPECT_TRUE(ExpectedLog::Has("CANNOT QUEUE")) << "nobody asks";
    Play(R"({"t":"ask","s":-1},{"t":"b"})");
    // An ask with s of -1 lasts until it is answered. The c of the answer goes behind b, which was
    // already waiting; a Farewell is sent once more if it gets lost.
    Choose({}, OrderKind::Farewell);
    EXPECT_EQ(Sent("A0oc", "2")->Rules().AgainIfLost, 1);
    Answer(R"({"actions":[{"t":"c"}]})");
    Frames(10);
    EXPECT_EQ(Happened(), "ask ask! b c ");
}

TEST_F(BattleLinkTest, ALateChoiceEndsNoOtherAction) {
    // ask runs out after 0.3 seconds, so the answer comes while b plays: c must wait for b's 9
    // seconds instead of cutting them short.
    Play(R"({"t":"ask","s":0.3},{"t":"b","s":9})");
    Choose();
    Frames(8);
    Answer(R"({"actions":[{"t":"c"}]})");
    EXPECT_EQ(Happened(), "ask b ");
    Frames(100);
    EXPECT_EQ(Happened(), "c ");
}

TEST_F(BattleLinkTest, ARefusedChoiceIsReportedToItsAction) {
    Play(R"({"t":"ask","s":-1})");
    // A choice with its own failed callback is refused without a message; one without it shows the
    // text. ask is still running after the first refusal and takes the second choice.
    Choose([](VanePackage&) { Played += "refused "; });
    Refuse();
    EXPECT_EQ(Happened(), "ask refused ");
    EXPECT_EQ(Shown.Text, "");
    Choose();
    Refuse();
    EXPECT_EQ(Shown.Text, "Game Error: <#A31919FF>no</color>");
    EXPECT_FALSE(Board->Link.SendingActions());
}

TEST_F(BattleLinkTest, OnlyADifferentHashWithANumberSignLoadsTheBattleAgain) {
    Board->State.Digested = "125";
    const std::string digest = Util::Md5Sum("125");
    EXPECT_EQ(digest.size(), 32u);
    const struct {
        std::string Hash;
        bool Differs, Reloads;
    } cases[]{{digest, false, false}, {"#" + digest, false, false}, {"00", true, false}, {"#00", true, true}};
    for (const auto& [hash, differs, reloads] : cases) {
        SCOPED_TRACE(hash);
        // Cleared so that a FAIL belongs to this row's hash. A differing "00" is merely logged;
        // the sign in "#00" makes the link ask for a reload.
        ExpectedLog::Lines().clear();
        Board->Link.VerifyGameSync(hash);
        EXPECT_EQ(ExpectedLog::Has("GAME SYNC: FAIL"), differs);
        EXPECT_EQ(Board->Link.NeedsResync(), reloads);
    }
}

TEST_F(BattleLinkTest, AnExpiredBattleAsksTheServerToEndIt) {
    // At about a tenth of a second a frame, 15 frames bring the timer to -1 and 25 to -2, which is
    // when the request goes out.
    Game->Expire = std::make_shared<Timer>(0.5F);
    Frames(15);
    EXPECT_EQ(Sent("tryExpire", "1"), nullptr);
    Frames(10);
    ASSERT_NE(Sent("tryExpire", "1"), nullptr);
    EXPECT_EQ(Sent("tryExpire", "1")->QueryValues().Get("gameid"), "41");
    const size_t requests = Requests();
    Frames(30);
    EXPECT_EQ(Requests(), requests);
    Answer(R"({"error":"SERVER","errortext":"no"})");
    Frames(30);
    EXPECT_EQ(Requests(), requests + 1) << "once more, as nobody else would end it";

    Answer(R"({"tryExpire":1,"xp":60})");
    EXPECT_NEAR(Game->Expire->Remaining(), 60, 0.2);
    Game->Expire->StartTimer(1, -2);
    Frames(1);
    Answer(R"({"tryExpire":1,"noExpire":1})");
    EXPECT_FALSE(Game->Expire);
}

// Whatever plays: an action, the pause after it, an unconfirmed order, or missed turns.
TEST_F(BattleLinkTest, TheEndOfAnExpiredBattleReplacesWhatPlays) {
    // Two missed turns: b of the second and the game's own action "never" must not play once the
    // battle has ended.
    const auto missed = [&] {
        Board->Queue.SetMissed(engine::Json::Parse(
            R"({"actions":[{"turn":1,"actions":[{"t":"a","s":0.25}]},{"turn":2,"actions":[{"t":"b"}]}],)"
            R"("game":{"ca":[{"t":"never"}]}})"));
        Board->Queue.ReplayTurns({});
    };
    // Frames picks the moment of the ending: after 3 frames the 0.25 seconds of a are over and the
    // pause runs; 7 let the missed turn begin.
    const struct {
        const char* Name;
        std::function<void()> Begin;
        int Frames;
        std::string Played;
    } cases[]{{"an action", [&] { Play(R"({"t":"a","s":0.25},{"t":"b"},{"t":"c"})"); }, 0, "a eg "},
              {"a pause", [&] { Play(R"({"t":"a","s":0.25},{"t":"b"},{"t":"c"})"); }, 3, "a eg "},
              {"an order", [&] { Order(); }, 0, "mv? eg "},
              {"the pause before a missed turn", missed, 0, "eg "},
              {"a missed turn", missed, 7, "a eg "}};
    for (const auto& [name, begin, frames, played] : cases) {
        SCOPED_TRACE(name);
        // The timer of the row before is still due and could send a request during the frames
        // below.
        Game->Expire = nullptr;
        Board->Fill(Game);
        begin();
        Frames(frames);
        Game->Expire = std::make_shared<Timer>(-2.0F);
        // A timer at -2 is due at once; the short frame sends the request while hardly moving on
        // what plays.
        Frames(1, 0.01);
        ASSERT_EQ(Connector->Sent.back()->QueryValues().Get("tryExpire"), "1");
        Answer(R"({"actions":[{"t":"eg"}]})");
        Frames(10);
        EXPECT_EQ(Happened(), played);
        EXPECT_FALSE(Board->PerformingActions());
    }
}
