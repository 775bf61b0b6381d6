/*
 * Compares what a board reports about itself: a state summary with a digest, a readable text and a
 * spent part, the request that ends an expired battle, and the log kept over a reload. Steps
 * within a test build on each other, as the board is not cleared between them. The log tests call
 * Fill before Restore, because Restore is handed the game that Fill has put on the board.
 */
#include "BoardTest.h"
#include "battle/board/LogAction.h"
#include "foundation/text/Util.h"

using SyncTest = BoardTest;

// The digest joins positions, life and card numbers without separators: a hero on 1,2 with life 5,
// card 7 on hero 3 and card 9 in hand give 125, 73 and 9. A hero's own number is left out, so hero
// 6 in the place of hero 3 changes only the readable text.
TEST_F(SyncTest, TheDigestMatchesTheServers) {
    const struct {
        const char* Name;
        std::string Digested, Readable;
        std::function<void()> Change;
    } steps[]{
        {"an empty board", "", "HCH", [] {}},
        {"one of each", "125739", "H3:1,2/5 C7:3 H9 ",
         [&] {
             AddHero(3, 55, {1, 2}, 5);
             Board->Table.AddCardToPlay(MakeCard(7, 3));
             Board->Table.AddCardToHand(MakeCard(9));
         }},
        {"ordered by their numbers, below 0 too", "01-21254-17389", "H1:0,1/-2 3:1,2/5 C4:-1 7:3 H8 9 ",
         [&] {
             AddHero(1, 900, {0, 1}, -2);
             Board->Table.AddCardToPlay(MakeCard(4));
             Board->Table.AddCardToHand(MakeCard(8));
         }},
        {"another hero on the same tile", "01-21254-17389", "H1:0,1/-2 6:1,2/5 C4:-1 7:3 H8 9 ",
         [&] {
             Board->DestroyGameHero(3, true, {});
             AddHero(6, 55, {1, 2}, 5);
         }},
    };
    for (const auto& step : steps) {
        SCOPED_TRACE(step.Name);
        step.Change();
        EXPECT_EQ(Board->DescribeState().Digested, step.Digested);
        EXPECT_EQ(Board->DescribeState().Readable, step.Readable);
    }
}

TEST_F(SyncTest, SpentAttacksPowerAndPotionsChangeOnlyTheSpentPartOfTheState) {
    GameHero& hero = AddHero(1, 55, {0, 1});
    for (const Stat stat : {Stat::AttacksLeft, Stat::Power, Stat::PotionsLeftInTurn}) {
        // Taken anew in each pass, so that every stat has to change the spent part by itself.
        const BattleLink::BoardState before = Board->DescribeState();
        hero.UpdateStat(stat, 1);
        EXPECT_EQ(Board->DescribeState().Readable, before.Readable);
        EXPECT_NE(Board->DescribeState().Spent, before.Spent) << engine::EnumName(stat);
    }
}

TEST_F(SyncTest, AnExpiredBattleIsEndedWhenItsBoardIsShown) {
    Board->_hasStarted = false;
    // The time is up from the start, so only a board that has not started holds the request back.
    Game->Expire = std::make_shared<Timer>(-2.0F);
    Frames(5);
    EXPECT_EQ(Sent("tryExpire", "1"), nullptr);
    Board->ShowAndStart();
    Frames(1);
    EXPECT_NE(Sent("tryExpire", "1"), nullptr);
}

TEST_F(SyncTest, TheLogOfTheLastBattleStaysOnTheDevice) {
    struct Line : LogAction {
        int Number = 0;
        std::string ToLogString() const override { return "line " + std::to_string(Number); }
    } line;
    for (line.Number = 1; line.Number <= 152; ++line.Number) Board->Log.LogAction(line);
    const std::string log = Board->Log.GetLog();
    EXPECT_EQ(Util::Split(log, '\n').size(), 150u);
    EXPECT_TRUE(log.starts_with("line 3\n"));
    Play("");

    const auto other = std::make_shared<ServerGame>();
    other->GameID = 42;
    // The right battle and player come last: the two failed restores before must not have wiped
    // the stored log.
    const struct {
        std::shared_ptr<ServerGame> Battle;
        int32_t Player;
        std::string Log;
    } loads[]{{other, 55, ""}, {Game, 56, ""}, {Game, 55, log}};
    for (const auto& load : loads) {
        Network->UserID = load.Player;
        Board->Fill(load.Battle);
        Board->Log.Restore(*Board->Game());
        EXPECT_EQ(Board->Log.GetLog(), load.Log) << load.Battle->GameID << " " << load.Player;
    }
}

// After a load the server may send turns that are in the log already.
TEST_F(SyncTest, AReplayedTurnAddsOnlyNewLinesToTheLog) {
    struct Line : LogAction {
        std::string Text{};
        std::string ToLogString() const override { return Text; }
    } line;
    const auto play = [&](const std::vector<std::string>& lines) {
        for (const std::string& text : lines) {
            line.Text = text;
            Board->Log.LogAction(line);
        }
        Play("");
        return Board->Log.GetLog();
    };
    const std::string log = play({"he walks", "\nENEMY TURN", "he is hit", "he is hit"});
    Board->Fill(Game);
    Board->Log.Restore(*Board->Game());
    // Both equal lines match the end of the log as one run, so nothing is added.
    EXPECT_EQ(play({"\nENEMY TURN", "he is hit", "he is hit"}), log);
    Board->Fill(Game);
    Board->Log.Restore(*Board->Game());
    // Only the first line overlaps the end of the log; the second one is new.
    EXPECT_EQ(play({"he is hit", "he falls"}), log + "\nhe falls");
    // Without a restore in between, a line equal to the last one is a new event and is added.
    EXPECT_EQ(play({"he falls"}), log + "\nhe falls\nhe falls");
}
