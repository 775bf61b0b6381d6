/*
 * Plays JSON actions through the board's queue and checks their order, their pauses and what
 * holds, skips or cancels them. Play adds to the queue, Frames lets time pass, and Happened gives
 * what has played since it was last asked: a name for an action that plays, "-" before one that is
 * skipped, "?" after an order that has no answer yet.
 */
#include "NoBoard.h"
#include "battle/board/BattleStory.h"
#include "battle/figures/units/GameHero.h"
#include "state/upward/GameView.h"

using ActionQueueTest = TurnTest<NoBoard>;

TEST_F(ActionQueueTest, ActionsPlayOneByOneAndOnlyTheLastCallbackIsCalled) {
    Play(R"({"t":"a","s":0.3},{"t":"b"})", [] { Played += "lost "; });
    // This callback replaces the first one, so "lost " is not heard; it comes after c, the last
    // action of both calls.
    Play(R"({"t":"c","s":0.2})", [] { Played += "end "; });
    EXPECT_EQ(Happened(), "a ");
    Frames(2);
    EXPECT_EQ(Happened(), "");
    Frames(20);
    EXPECT_EQ(Happened(), "b c end ");
    EXPECT_FALSE(Board->PerformingActions());
    EXPECT_EQ(Board->Queue.ActionsDone(), 3);

    Play("", [] { Played += "end "; });
    EXPECT_EQ(Happened(), "end ");
}

TEST_F(ActionQueueTest, ThousandsOfActionsBehindABlackScreenPlayAtOnce) {
    BattleStory::Instance().ShowBlackInstant();
    std::string actions = R"({"t":"a"})";
    for (int i = 1; i < 20'000; ++i) actions += R"(,{"t":"a"})";
    Play(actions);
    BattleStory::Instance().HideBlack();
    // 20,000 actions of two characters, "a ", make 40,000, without a frame passing.
    EXPECT_EQ(Happened().size(), 40'000u);
    EXPECT_FALSE(Board->PerformingActions());
}

TEST_F(ActionQueueTest, ChatAndDyingUnitsHoldTheNextAction) {
    struct View : GameView {
        bool Chat = true;
        bool IsChatOpen() override { return Chat; }
    } view;
    GameView::Use(&view);
    auto& hero = engine::Object::Create("Hero").Add<GameHero>();
    Play(R"({"t":"a"})");
    Board->Queue.HoldQueue(hero, true);
    Frames(5);
    // The chat is closed, but the hero still holds the queue; his destruction releases it without
    // another call of HoldQueue.
    view.Chat = false;
    Frames(5);
    EXPECT_EQ(Happened(), "");
    engine::Destroy(hero.Host());
    Frames(2);
    EXPECT_EQ(Happened(), "a ");
    GameView::Forget(view);
}

TEST_F(ActionQueueTest, SkippingStopsAtAnActionThatMustBeSeen) {
    Game->State = GameState::Story;
    Play(R"({"t":"a","s":9,"sk":1},{"t":"b","sk":1},{"t":"c","s":0.2},{"t":"d","sk":1})");
    EXPECT_TRUE(Screen.Skip);
    Board->Queue.SkipActions();
    // a is running and b is waiting, so both are skipped; c lacks sk, plays and ends the skipping.
    // The second call leaves c alone and doesn't reach d.
    EXPECT_EQ(Happened(), "a -a -b c ");
    EXPECT_FALSE(Screen.Skip);
    Board->Queue.SkipActions();
    Frames(20);
    EXPECT_EQ(Happened(), "d ");
}

TEST_F(ActionQueueTest, ASkippedCameraMoveIsDoneLaterUnlessTheTurnEnds) {
    // With c behind it, the skipped move is made up for once; et drops it.
    for (const auto& [next, moves] : {std::pair("c", 1), {"et", 0}}) {
        ExpectedLog::Lines().clear();
        Play(R"({"t":"cam","s":9,"sk":1},{"t":")" + std::string(next) + R"("})");
        Board->Queue.SkipActions();
        Frames(10);
        EXPECT_EQ(ExpectedLog::Count("FINAL CAM MOVE"), moves) << next;
        EXPECT_FALSE(Board->Queue.SkippingLastCamOrder);
    }
}

TEST_F(ActionQueueTest, AnActionSkippedBeforeItBeginsIsNotPlayedLater) {
    Play(R"({"t":"a","sk":1},{"t":"b","sk":1},{"t":"c"})");
    Board->Queue.SkipActions();  // during the pause between a and b
    Frames(20);
    EXPECT_EQ(Happened(), "a -b c ");
}

TEST_F(ActionQueueTest, ACancelledActionLetsTheRestPlay) {
    Order();
    EXPECT_EQ(Happened(), "mv? ");
    Answer(R"({"actions":[{"t":"mv","cancelCurrentAction":1},{"t":"a"}]})");
    Frames(5);
    EXPECT_EQ(Happened(), "a ");
    EXPECT_FALSE(Board->PerformingActions());
}

TEST_F(ActionQueueTest, AMissedTurnMayDecideTheBattleUntilItHasPlayed) {
    Board->Queue.SetMissed(engine::Json::Parse(R"({"actions":[{"actions":[{"t":"eg","s":0.3}]}]})"));
    Board->Queue.ReplayTurns({});
    // The first round looks before the missed turn has begun, the second after eg has begun.
    for (const char* played : {"", "eg "}) {
        EXPECT_TRUE(Board->Queue.MayDecideBattle());
        EXPECT_EQ(Happened(), played);
        Frames(7);
    }
    EXPECT_FALSE(Board->Queue.MayDecideBattle());
}

TEST_F(ActionQueueTest, TheQueueGoesOnWhileTheBoardIsInactive) {
    Play(R"({"t":"a"},{"t":"b"})");
    Board->Host().SetActive(false);
    Frames(5);
    EXPECT_EQ(Happened(), "a b ");
}
