/*
 * Drives the action queue with small actions that write to Played: their name when they play, a
 * minus before it when they are skipped, and a question mark after it when the player's order
 * starts ahead of the answer. Happened() hands over what was written since its last call, so each
 * check sees new events alone. Time passes by Frames.
 */
#include "BoardTest.h"
#include "battle/board/BattleStory.h"
#include "engine/core/Clock.h"
#include "state/upward/GameView.h"

using QueueTest = BoardTest;

TEST_F(QueueTest, OneActionFollowsAnotherAndABatchEndsOnce) {
    // The second batch arrives while the first still runs and takes over its end: the first
    // callback is dropped, and the second is called after all three actions.
    Play(R"({"t":"a","s":0.3},{"t":"b"})", [] { Played += "lost "; });
    Play(R"({"t":"c","s":0.2})", [] { Played += "end "; });
    EXPECT_EQ(Happened(), "a ");
    Frames(2);
    EXPECT_EQ(Happened(), "");
    Frames(20);
    EXPECT_EQ(Happened(), "b c end ");
    EXPECT_FALSE(Board->PerformingActions());
    EXPECT_TRUE(Board->ReadyForPlay());
    EXPECT_EQ(Board->ActionsDone(), 3);

    // A batch without actions ends at once, with no frame in between.
    Play("", [] { Played += "end "; });
    EXPECT_EQ(Happened(), "end ");
}

TEST_F(QueueTest, ThousandsOfActionsBehindABlackScreenNeedOneFrame) {
    BattleStory::Instance().ShowBlackInstant();
    std::string actions = R"({"t":"a"})";
    for (int i = 1; i < 20'000; ++i) actions += R"(,{"t":"a"})";
    Play(actions);
    BattleStory::Instance().HideBlack();
    // Each action writes two characters, so 20,000 of them make 40,000, all before any call of
    // Frames.
    EXPECT_EQ(Happened().size(), 40'000u);
    EXPECT_FALSE(Board->PerformingActions());
}

TEST_F(QueueTest, ChatAndDyingUnitsHoldTheNextAction) {
    struct View : GameView {
        bool Chat = true;
        bool IsChatOpen() override { return Chat; }
    } view;
    GameView::Use(&view);
    GameHero& hero = AddHero(1, 55, {1, 1});
    Play(R"({"t":"a"})");
    // Now two things hold the queue. Closing the chat lifts one of them; the other is lifted when
    // the hero is destroyed, though nobody calls HoldQueue with false.
    Board->HoldQueue(hero, true);
    Frames(5);
    view.Chat = false;
    Frames(5);
    EXPECT_EQ(Happened(), "");
    engine::Destroy(hero.Host());
    Frames(2);
    EXPECT_EQ(Happened(), "a ");
    GameView::Forget(view);
}

TEST_F(QueueTest, SkippingGoesUpToWhatMustBeSeen) {
    Game->State = GameState::Story;
    Play(R"({"t":"a","s":9,"sk":1},{"t":"b","sk":1},{"t":"c","s":0.2},{"t":"d","sk":1})");
    EXPECT_TRUE(Screen.Skip);
    // Ends a, which is running, and passes over b, which never plays. c may not be skipped, so it
    // starts and the skip button goes. The second call finds c running and does not reach d behind
    // it.
    Board->SkipActions();
    EXPECT_EQ(Happened(), "a -a -b c ");
    EXPECT_FALSE(Screen.Skip);
    Board->SkipActions();
    Frames(20);
    EXPECT_EQ(Happened(), "d ");
}

TEST_F(QueueTest, ASkippedCameraMoveIsMadeUpForUnlessTheTurnEnds) {
    for (const auto& [next, moves] : {std::pair("c", 1), {"et", 0}}) {
        // Both rounds count the same log line, so the first must not leave its own behind.
        ExpectedLog::Lines().clear();
        Play(R"({"t":"cam","s":9,"sk":1},{"t":")" + std::string(next) + R"("})");
        Board->SkipActions();
        Frames(10);
        EXPECT_EQ(ExpectedLog::Count("FINAL CAM MOVE"), moves) << next;
        EXPECT_FALSE(Board->SkippingLastCamOrder);
    }
}

TEST_F(QueueTest, AnActionThatIsSkippedBeforeItsTurnPlaysOnce) {
    Play(R"({"t":"a","sk":1},{"t":"b","sk":1},{"t":"c"})");
    Board->SkipActions();  // b waits for its turn
    Frames(20);
    EXPECT_EQ(Happened(), "a -b c ");
}

TEST_F(QueueTest, ACancelledActionMakesWayForTheRest) {
    Order();
    EXPECT_EQ(Happened(), "mv? ");
    Answer(R"({"actions":[{"t":"mv","cancelCurrentAction":1},{"t":"a"}]})");
    Frames(5);
    EXPECT_EQ(Happened(), "a ");
    EXPECT_FALSE(Board->PerformingActions());
}

TEST_F(QueueTest, TurnsThatThePlayerHasNotSeenPlayFirst) {
    Board->_replayActionsNode = engine::Json::Parse(
        R"([{"turn":1,"uID":0,"actions":[{"t":"a"}]},{"turn":2,"uID":0,"actions":[{"t":"b"}]}])");
    Board->_currentActionNode = List(R"({"t":"never"})");
    struct EndTurnButton : BattlePanel {
        bool IsReady = true;
        void RefreshEndTurnButton(bool enabled) override { IsReady = enabled; }
    } button;
    BattlePanel::Use(&button);
    Board->ShowAndStart();
    EXPECT_EQ(Happened(), "");
    EXPECT_FALSE(button.IsReady);
    Frames(7);
    EXPECT_EQ(Happened(), "a ");
    Frames(20);
    EXPECT_EQ(Happened(), "b ");
    EXPECT_TRUE(Board->ReadyForPlay());
    EXPECT_TRUE(button.IsReady);
    // button ends with this test, so the panel is handed back to Screen first.
    BattlePanel::Use(&Screen);
}

TEST_F(QueueTest, TheQueueWorksOnWhileTheBoardIsOff) {
    Play(R"({"t":"a"},{"t":"b"})");
    Board->Host().SetActive(false);
    Frames(5);
    EXPECT_EQ(Happened(), "a b ");
}

TEST_F(QueueTest, WhatIsLeftBehindDoesNothingAnyMore) {
    AddHero(1, 55, {1, 1}).Select();
    Board->Pause(true);
    Order();
    Happened();
    Board->LeaveGame({});
    EXPECT_EQ(Happened(), "back ");
    EXPECT_EQ(engine::Clock::Pause(), 1);
    EXPECT_FALSE(GameUnit::Selected);
    EXPECT_FALSE(Board->SendingActions());

    Board->Host().SetActive(true);
    Board->Fill(Game);
    // Keeps the queue busy, so that anything the late answer still added would show in Waiting().
    Play(R"({"t":"a","s":9})");
    Answer(R"({"actions":[{"t":"mv"},{"t":"b"}]})");
    Frames(5);
    EXPECT_EQ(Happened(), "a ");
    EXPECT_EQ(Board->Waiting(), 0u);
}
