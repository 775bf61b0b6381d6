/*
 * Checks how the board plays the actions of a turn and what it holds back meanwhile: the end turn
 * button, quest popups, a reload, an order that is still open. The tests feed actions as JSON
 * through the queue, Play or Answer, let frames run, and then compare the log from Happened or
 * look for a request with Sent. Happened returns only what came since its last call, so the order
 * of these calls matters.
 */
#include "BoardTest.h"
#include "engine/core/Clock.h"
#include "state/battles/ServerGameUser.h"
#include "state/quests/ServerQuests.h"

using BoardTurnTest = BoardTest;

TEST_F(BoardTurnTest, TurnsThatThePlayerHasNotSeenPlayFirst) {
    // Two missed turns, and a game whose own list holds an action that must not be played: "never"
    // may not turn up in the log.
    Board->Queue.SetMissed(engine::Json::Parse(
        R"({"actions":[{"turn":1,"actions":[{"t":"a"}]},{"turn":2,"actions":[{"t":"b"}]}],)"
        R"("game":{"ca":[{"t":"never"}]}})"));
    GameHero& hero = AddHero(1, 55, {1, 1});
    Board->Table.AddCardToPlay(MakeCard(7, 1));
    struct EndTurnButton : BattlePanel {
        const GameHero& Hero;
        bool IsReady = true, KnowsHero = false;
        explicit EndTurnButton(const GameHero& hero) : Hero(hero) {}
        void RefreshEndTurnButton(bool enabled) override {
            IsReady = enabled;
            // Looked up at each refresh, so the last refresh must come after card 7 has been laid
            // on hero 1.
            KnowsHero = !Hero.RealCardIDsOnHero.empty();
        }
    } button(hero);
    BattlePanel::Use(&button);
    Board->ShowAndStart();
    EXPECT_EQ(Happened(), "");
    EXPECT_FALSE(button.IsReady);
    // Seven frames are enough for the first turn but not for the second, which must still keep the
    // button off.
    Frames(7);
    EXPECT_EQ(Happened(), "a ");
    EXPECT_FALSE(button.IsReady || Board->ReadyForPlay()) << "there is another one";
    Frames(20);
    EXPECT_EQ(Happened(), "b ");
    EXPECT_TRUE(Board->ReadyForPlay());
    EXPECT_TRUE(button.IsReady && button.KnowsHero);
    EXPECT_TRUE(Board->Link.MayBeGivenUp());
    // The button is a local variable, so the fixture's Screen takes its place again before it goes
    // out of scope.
    BattlePanel::Use(&Screen);
}

TEST_F(BoardTurnTest, ActionsOfABattleThatWasLeftDoNothing) {
    AddHero(1, 55, {1, 1}).Select();
    Board->Pause(true);
    Order();
    Happened();
    // Leaving has to undo three things at once: the pause, the selection and the order that still
    // waits for its answer.
    Board->LeaveGame({});
    EXPECT_EQ(Happened(), "back ");
    EXPECT_EQ(engine::Clock::Pause(), 1);
    EXPECT_FALSE(GameUnit::Selected);
    EXPECT_FALSE(Board->Link.SendingActions());

    Board->Host().SetActive(true);
    Board->Fill(Game);
    Play(R"({"t":"a","s":9})");
    // This answer belongs to the order of the battle that was left. Its "b" must not be played,
    // while the "a" given to the refilled board is.
    Answer(R"({"actions":[{"t":"mv"},{"t":"b"}]})");
    Frames(100);
    EXPECT_EQ(Happened(), "a ");
}

TEST_F(BoardTurnTest, CompletedQuestsWaitOnlyWhileAnOrderIsCarriedOut) {
    auto& quests = engine::Object::Create("Quests").Add<ServerQuests>();
    Hub->ServerQuests = quests;
    // An order can end by a refusal or because the battle is left; both must let the popups go.
    for (const bool isRefused : {true, false}) {
        SCOPED_TRACE(isRefused ? "refused" : "the battle is left");
        Order();
        EXPECT_TRUE(quests.HoldCompletetionPopups);
        if (isRefused)
            Answer(R"({"error":"7","errortext":"no","errorShow":1})");
        else
            Board->LeaveGame({});
        EXPECT_FALSE(quests.HoldCompletetionPopups);
    }
}

TEST_F(BoardTurnTest, ABoardThatDiffersFromTheServersLoadsAgainAfterTheActions) {
    // The text does not match the board, which calls for a reload. Two frames alone send no
    // request for it; it goes out only after the next Play.
    Board->Link.VerifyGameSync("#00");
    Frames(2);
    EXPECT_EQ(Sent("a", "gamedata"), nullptr);
    Play("");
    Frames(2);
    EXPECT_NE(Sent("a", "gamedata"), nullptr);
    EXPECT_FALSE(Board->ReadyForPlay());
}

TEST_F(BoardTurnTest, TheEndOfATurnDiscardsSurplusCards) {
    const int32_t mayKeep = Game->CurrentUser()->HandMaxSize;
    // The hand is filled exactly to its limit, so the first end of turn discards 0 cards. The card
    // added at the end of the loop makes one too many, so the second discards 1.
    for (int32_t id = 1; id <= mayKeep; ++id) Board->Table.AddCardToHand(MakeCard(id));
    for (const char* discards : {"0", "1"}) {
        Board->EndTurn();
        Frames(2);  // the panel chooses the first cards as discards
        // Asserted, because the next line uses the pointer.
        ASSERT_NE(Sent("A0t", "eti"), nullptr);
        EXPECT_EQ(Sent("A0t", "eti")->QueryValues().Get("A0p"), discards);
        Answer(R"({"actions":[{"t":"eti"}]})");
        Frames(5);
        Board->Table.AddCardToHand(MakeCard(99));
    }
    // Now it is the turn of user 900, and the player's EndTurn must send nothing.
    Game->ActiveUserID = 900;
    const size_t requests = Requests();
    Board->EndTurn();
    Frames(2);
    EXPECT_EQ(Requests(), requests);
}
