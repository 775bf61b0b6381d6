/*
 * Checks how a client action runs: its own part, its log entry, then its steps one after another,
 * and at the end one report to the board. The test classes add a letter to the shared string
 * Played as they run, so that one string shows both what ran and in which order. The board of the
 * fixture counts the reports. A test moves time on by calling Frames.
 */
#include "battle/board/BattleBoard.h"
#include "battle/board/PostAction.h"
#include "engine/core/Clock.h"
#include "engine/core/World.h"
#include "support/ExpectedLog.h"

#include <gtest/gtest.h>

namespace {

std::string Played;

// Ends as its letter says. a: at once, l: later, d: by a callback that is dropped, x: by an exception, n:
// never.
struct Step : PostAction {
    char How = 'a';
    void OnPerform(bool) override {
        Played += How;
        if (How == 'a') ActionCompleted();
        // The 0.1 s span two frames of 0.05 s, so the step after this one has to wait for a later
        // frame.
        if (How == 'l') CallLater(0.1, &Step::ActionCompleted);
        if (How == 'd') Completion();
        if (How == 'x') engine::Fail("a broken step");
    }
};

struct Act : ClientAction {
    char How = 'a';
    void OnPerform(bool) override {
        Played += 'P';
        if (How == 'a') ActionCompleted();
        if (How == 'd') Completion();
        if (How == 'x') engine::Fail("a broken action");
    }
    void OnSkip(bool) override { Played += 'S'; }
    void LogAction() override { Played += 'L'; }
};

}  // namespace

class ClientActionTest : public testing::Test {
  protected:
    struct Board : BattleBoard {
        int Completed = 0;
        void ActionCompleted(ClientAction&) override { ++Completed; }
    };

    void SetUp() override {
        Played.clear();
        BattleBoard::Use(&Reports);
    }
    void TearDown() override {
        // The board is a member of the fixture and was registered by its address, so it is
        // withdrawn before the fixture goes.
        BattleBoard::Forget(Reports);
        engine::World::Instance().Reset();
    }
    static void Frames(int count = 20) {
        for (int i = 0; i < count; ++i) engine::World::Instance().Frame(0.05);
    }
    static Act& Make(char how, const std::string& steps = {}) {
        Act& action = ClientAction::CreateAction<Act>();
        action.How = how;
        // Without this the action would wait a while before it plays, as the last test shows.
        action.ValidFromServer = true;
        for (const char step : steps) PostAction::CreatePostAction<Step>(action).How = step;
        return action;
    }

    Board Reports{};
};

TEST_F(ClientActionTest, AnActionAndItsStepsEndOnceHoweverTheyEnd) {
    // Both exceptions come from the third case: its action fails, and so does its second step.
    ExpectedLog::AllowExceptions(2);
    const std::pair<char, std::string> cases[]{{'a', ""}, {'d', "al"}, {'x', "dxa"}, {'a', "lad"}};
    for (const auto& [how, steps] : cases) {
        SCOPED_TRACE(how + steps);
        Played.clear();
        Reports.Completed = 0;
        Make(how, steps).Perform(true);
        Frames();
        EXPECT_EQ(Played, "PL" + steps);
        EXPECT_EQ(Reports.Completed, 1);
    }
}

TEST_F(ClientActionTest, ThousandsOfStepsDoNotOverflowTheStack) {
    // No frame passes here, so all 20,000 steps run inside Perform. If the end of each step called
    // the next one from within, the calls would nest that deep.
    Make('a', std::string(20'000, 'a')).Perform(true);
    EXPECT_EQ(Reports.Completed, 1);
}

TEST_F(ClientActionTest, ASkippedActionStillDoesItsLastingPartAndItsSteps) {
    Act& action = Make('n', "a");
    action.Skip(true);
    // The second call must add neither an S nor a report.
    action.Skip(true);
    EXPECT_EQ(Played, "SLa");
    EXPECT_EQ(Reports.Completed, 1);
}

TEST_F(ClientActionTest, ATimeLimitEndsAnActionThatHangs) {
    Act& action = Make('n', "a");
    action.ForcedCompletion = 0.3F;
    action.Perform(true);
    // Four frames are 0.2 s, still under the limit of 0.3 s. The 20 frames that follow go past it.
    Frames(4);
    EXPECT_EQ(Reports.Completed, 0);
    Frames();
    // An end that arrives after the forced one must not be reported again.
    action.ActionCompleted();
    EXPECT_EQ(Played, "PLa");
    EXPECT_EQ(Reports.Completed, 1);
}

TEST_F(ClientActionTest, ACancelledActionPlaysNothing) {
    Act& action = Make('a', "a");
    action.CancelAction = true;
    action.Perform(true);
    EXPECT_EQ(Played, "");
    EXPECT_EQ(Reports.Completed, 1);
}

TEST_F(ClientActionTest, AnOrderWithoutAnAnswerPlaysAfterAShortDelay) {
    Act& action = Make('a');
    action.ValidFromServer = false;
    action.Perform(true);
    // Two frames are 0.1 s, which is still within the delay.
    Frames(2);
    EXPECT_EQ(Played, "");
    Frames();
    EXPECT_EQ(Played, "PL");
}
