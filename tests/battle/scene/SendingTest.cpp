/*
 * Follows orders to the server and back: an answer completes an order, a refusal undoes it, and an
 * answer that leaves its fate open calls for a reload. Choices go another way: they are sent while
 * a running action asks, and their answer ends that action. Boxes and Exits take the place of the
 * messages and the reload, so the tests can read the texts and count the reloads. Answer plays the
 * server's part for the request that is open.
 */
#include "BoardTest.h"
#include "battle/board/BattleExits.h"
#include "net/boxes/NetBoxes.h"
#include "state/battles/ServerGameUser.h"

class SendingTest : public BoardTest {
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
        BoardTest::SetUp();
        NetBoxes::Use(&Shown);
        BattleExits::Use(&Ways);
    }
    void TearDown() override {
        BoardTest::TearDown();
        NetBoxes::Forget(Shown);
        BattleExits::Forget(Ways);
    }
    // A choice that the running action offers.
    void Choose(std::function<void(VanePackage&)> failed = {}, OrderKind kind = OrderKind::Move) {
        TestAction& choice = ClientAction::CreateAction<TestAction>();
        choice.Parameters = {{"t", "nd"}, {"oc", "2"}};
        // With a failed callback, a refusal goes to it and no message is shown; without one, the
        // message appears.
        Board->QueueClientActions(choice, std::move(failed), kind);
    }
    void Refuse() { Answer(R"({"error":"7","errortext":"no","errorShow":1})"); }

    Boxes Shown{};
    Exits Ways{};
};

TEST_F(SendingTest, AnOrderPlaysAtOnceAndGoesOnWithTheAnswer) {
    Order("atk");
    Order("mv");  // one at a time
    EXPECT_EQ(Happened(), "atk? ");
    ASSERT_NE(Sent("A0t", "atk"), nullptr);
    EXPECT_EQ(Sent("A0t", "mv"), nullptr);
    EXPECT_TRUE(Sent("A0t", "atk")->HasNumber());
    EXPECT_EQ(engine::Object::FindActive("Action"), &Board->Host().Find("Actions Container")->Child(0)[0]);

    Answer(R"({"actions":[{"t":"atk"},{"t":"dmg"}]})");
    Frames(5);
    EXPECT_EQ(Happened(), "atk dmg ");
    Order("mv");
    EXPECT_EQ(Happened(), "mv? ");
}

TEST_F(SendingTest, ARefusedOrderIsUndoneAndTheNextOneIsTaken) {
    Order();
    Refuse();
    EXPECT_EQ(Happened(), "mv? undone ");
    EXPECT_EQ(Shown.Banner, "Combat Action Failed: no");
    Order("atk");
    EXPECT_EQ(Happened(), "atk? ");
}

TEST_F(SendingTest, TheServersBoardTellsWhatHasBecomeOfALostOrder) {
    Order();
    Answer("half an ans");
    EXPECT_EQ(Happened(), "mv? ") << "nobody knows whether it was carried out";
    EXPECT_EQ(Ways.Reloads, 1);
    Board->Fill(Game);
    Play(R"({"t":"ask","s":-1})");
    // Must stay silent below: a lost answer is no refusal, so the asker is told nothing and the
    // battle is loaded again instead.
    Choose([](VanePackage&) { Played += "refused "; });
    Answer("half an ans");
    EXPECT_EQ(Happened(), "ask ");
    EXPECT_EQ(Ways.Reloads, 2);
}

TEST_F(SendingTest, AnOrderOnAnOldBoardLoadsTheNewOneOnceForEachReason) {
    // One round on a newly filled board, with the same error each time and a reason of the
    // caller's choice.
    const auto order = [this](const std::string& reason) {
        Board->Fill(Game);
        Order();
        Answer(R"({"error":"GAMESYNC","errorShow":1,"errortext":")" + reason + "\"}");
        return Happened();
    };
    // The reason outlives the Fill. "It waits" calls for a reload once and is a plain refusal the
    // second time; "It is over" is new and brings the count to 2.
    EXPECT_EQ(order("It waits"), "mv? ");
    EXPECT_EQ(Ways.Reloads, 1);
    EXPECT_EQ(order("It waits"), "mv? undone ") << "the new board is no better";
    EXPECT_EQ(order("It is over"), "mv? ");
    EXPECT_EQ(Ways.Reloads, 2);
    Board->Fill(Game);
    Order();
    // An order that succeeds clears the remembered reason, so "It is over" leaves the order open
    // for a reload again instead of undoing it.
    Answer(R"({"actions":[{"t":"mv"}]})");
    Frames(5);
    Happened();
    EXPECT_EQ(order("It is over"), "mv? ") << "it has gone well in between";
}

// No server has to say that the board is out of step.
TEST_F(SendingTest, TwoOrdersInARowThatTheBoardHadAllowedAndTheServerRefusesLoadItAnew) {
    // The first refusal is only shown and the second in a row calls for the reload, so the count
    // is 0 and then 1.
    for (const int reloads : {0, 1}) {
        Order();
        Refuse();
        EXPECT_EQ(Ways.Reloads, reloads);
        EXPECT_EQ(Shown.Banner, "Combat Action Failed: no");
    }
    // A new board does not start the count afresh: three more refusals add no reload.
    Board->Fill(Game);
    for (int i = 0; i < 3; ++i) {
        Order();
        Refuse();
    }
    EXPECT_EQ(Ways.Reloads, 1) << "the new board is no better";
}

TEST_F(SendingTest, AnAnswerThatSaysNothingOfTheOrderUndoesIt) {
    // One answer has no list of actions and the other an empty one. Neither holds an element that
    // could complete the waiting order, which would otherwise block the queue.
    for (const auto* answer : {R"({"carriedOut":1})", R"({"actions":[]})"}) {
        Order();
        Answer(answer);
        Frames(5);
        EXPECT_EQ(Happened(), "mv? undone ");
        EXPECT_FALSE(Board->PerformingActions());
    }
}

TEST_F(SendingTest, AnOrderThatWaitsForTheAnswerShowsOnlyThat) {
    TestAction& order = ClientAction::CreateAction<TestAction>();
    order.Parameters = {{"t", "kill"}};
    Board->SendClientActions(order);
    // The limit of half a second lies between the fourth frame and the sixth.
    Frames(4);
    EXPECT_FALSE(Screen.Fader);
    Frames(2);
    EXPECT_TRUE(Screen.Fader) << "half a second without an answer";
    Answer(R"({"actions":[{"t":"a"}]})");
    EXPECT_FALSE(Screen.Fader);
    EXPECT_EQ(Happened(), "a ");
}

TEST_F(SendingTest, TheAnswerToAChoicePlaysBehindWhatIsQueued) {
    Choose();
    EXPECT_TRUE(ExpectedLog::Has("CANNOT QUEUE")) << "nobody asks";
    // With -1 the question stays open until a choice is answered. That answer ends it, and c joins
    // the queue behind b, which was there before.
    Play(R"({"t":"ask","s":-1},{"t":"b"})");
    Choose({}, OrderKind::Farewell);
    EXPECT_EQ(Sent("A0oc", "2")->Rules().AgainIfLost, 1);
    Answer(R"({"actions":[{"t":"c"}]})");
    Frames(10);
    EXPECT_EQ(Happened(), "ask ask! b c ");
}

TEST_F(SendingTest, AChoiceWhoseQuestionIsOverEndsNoOtherAction) {
    // The question runs out after 0.3, before the answer comes. The answer must not end b, which
    // runs by then, so c stays behind it and Waiting() is 1.
    Play(R"({"t":"ask","s":0.3},{"t":"b","s":9})");
    Choose();
    Frames(8);
    Answer(R"({"actions":[{"t":"c"}]})");
    EXPECT_EQ(Happened(), "ask b ");
    EXPECT_EQ(Board->Waiting(), 1u);
}

TEST_F(SendingTest, ARefusedChoiceIsToldToWhoeverAsked) {
    Play(R"({"t":"ask","s":-1})");
    Choose([](VanePackage&) { Played += "refused "; });
    Refuse();
    EXPECT_EQ(Happened(), "ask refused ");
    EXPECT_EQ(Shown.Text, "");
    Choose();
    Refuse();
    EXPECT_EQ(Shown.Text, "Game Error: <#A31919FF>no</color>");
    EXPECT_FALSE(Board->SendingActions());
}

TEST_F(SendingTest, ATurnEndsWithAHandThatMayBeKept) {
    const int32_t mayKeep = Game->CurrentUser()->HandMaxSize;
    // Fills the hand exactly to its limit, so the first round discards nothing and sends 0. Card
    // 99 then makes it one too many, and the second round sends 1.
    for (int32_t id = 1; id <= mayKeep; ++id) Board->Table.AddCardToHand(MakeCard(id));
    for (const char* discards : {"0", "1"}) {
        Board->EndTurn();
        Frames(2);  // the first cards are chosen
        ASSERT_NE(Sent("A0t", "eti"), nullptr);
        EXPECT_EQ(Sent("A0t", "eti")->QueryValues().Get("A0p"), discards);
        Answer(R"({"actions":[{"t":"eti"}]})");
        Frames(5);
        Board->Table.AddCardToHand(MakeCard(99));
    }
    // Now it is another user's turn, so EndTurn must send nothing and the number of requests stays
    // the same.
    Game->ActiveUserID = 900;
    const size_t requests = Requests();
    Board->EndTurn();
    Frames(2);
    EXPECT_EQ(Requests(), requests);
}
