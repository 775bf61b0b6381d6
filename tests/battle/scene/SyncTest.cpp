#include "BoardTest.h"
#include "battle/board/LogAction.h"
#include "foundation/text/Util.h"

using SyncTest = BoardTest;

TEST_F(SyncTest, TheDigestIsTheServers) {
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

TEST_F(SyncTest, OnlyAMarkedDifferenceLoadsTheBattleAgain) {
    AddHero(3, 55, {1, 2}, 5);
    const std::string digest = Util::Md5Sum("125");
    EXPECT_EQ(digest.size(), 32u);
    const struct {
        std::string Hash;
        bool Differs, Reloads;
    } cases[]{{digest, false, false}, {"#" + digest, false, false}, {"00", true, false}, {"#00", true, true}};
    for (const auto& [hash, differs, reloads] : cases) {
        SCOPED_TRACE(hash);
        ExpectedLog::Lines().clear();
        Board->VerifyGameSync(hash);
        EXPECT_EQ(ExpectedLog::Has("GAME SYNC: FAIL"), differs);
        EXPECT_EQ(Board->NeedsResync(), reloads);
    }
    Play("");
    Frames(2);
    EXPECT_NE(Sent("a", "gamedata"), nullptr);
    EXPECT_FALSE(Board->ReadyForPlay());
}

TEST_F(SyncTest, ABattleWhoseTimeIsOverAsksOnceWhetherItIs) {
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

TEST_F(SyncTest, ABattleThatLoadsEndsWhenItShows) {
    Board->_hasStarted = false;
    Game->Expire = std::make_shared<Timer>(-2.0F);
    Frames(5);
    EXPECT_EQ(Sent("tryExpire", "1"), nullptr);
    Board->ShowAndStart();
    Frames(1);
    EXPECT_NE(Sent("tryExpire", "1"), nullptr);
}

// Whatever plays: an action, the pause after it, an order that the server has not confirmed, or what the
// player has missed.
TEST_F(SyncTest, TheEndOfAnExpiredBattlePlaysInThePlaceOfAllElse) {
    const auto missed = [&] {
        Board->_replayActionsNode = engine::Json::Parse(
            R"([{"turn":1,"uID":0,"actions":[{"t":"a","s":0.25}]},{"turn":2,"uID":0,"actions":[{"t":"b"}]}])");
        Board->_currentActionNode = List(R"({"t":"never"})");
        Board->ShowAndStart();
    };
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
        Game->Expire = nullptr;
        Board->Fill(Game);
        begin();
        Frames(frames);
        Game->Expire = std::make_shared<Timer>(-2.0F);
        Frames(1, 0.01);
        ASSERT_EQ(Connector->Sent.back()->QueryValues().Get("tryExpire"), "1");
        Answer(R"({"actions":[{"t":"eg"}]})");
        Frames(10);
        EXPECT_EQ(Happened(), played);
        EXPECT_FALSE(Board->PerformingActions());
    }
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

// What the server lets play again after a load.
TEST_F(SyncTest, AReplayedTurnAddsToTheLogWhatItLacks) {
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
    EXPECT_EQ(play({"\nENEMY TURN", "he is hit", "he is hit"}), log);
    Board->Fill(Game);
    Board->Log.Restore(*Board->Game());
    EXPECT_EQ(play({"he is hit", "he falls"}), log + "\nhe falls");
    EXPECT_EQ(play({"he falls"}), log + "\nhe falls\nhe falls");
}
