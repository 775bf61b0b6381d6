/*
 * Covers actions that steer a battle's course: objectives, messages, options, music, help, money
 * and leaving. Play runs an action and gives the seconds it took, while Skip runs it as part of a
 * skipped story. The tests compare the two, because a skipped action shows nothing but must still
 * leave its lasting changes behind.
 */
#include "ActionTest.h"
#include "state/upward/GameView.h"

using FlowActionsTest = ActionTest;

TEST_F(FlowActionsTest, AnObjectiveIsShownAndStays) {
    EXPECT_NEAR(Play(R"({"t":"obj","txt":"Hold the bridge"})"), 3, 0.3);
    EXPECT_EQ(Shown(), "Objective! / Hold the bridge\n");
    EXPECT_EQ(Panel.Objective, "Hold the bridge");
    // A skipped objective is not announced, yet it replaces the old one on the panel.
    Skip(R"({"t":"obj","txt":"Run","sk":1})");
    EXPECT_EQ(Shown(), "");
    EXPECT_EQ(Panel.Objective, "Run");
}

TEST_F(FlowActionsTest, MessagesStayLongEnoughToBeRead) {
    // The time asked for is not the time taken: 0.5 is stretched to about 2 seconds, and 4 becomes
    // about 4.5.
    EXPECT_NEAR(Play(R"({"t":"gm","title":"The Near Bank","stitle":"Wet","dur":0.5})"), 2, 0.25);
    EXPECT_NEAR(Play(R"({"t":"gm","title":"Night","look":"glow","dur":4})"), 4.5, 0.25);
    EXPECT_LT(Play(R"({"t":"wv","wavenum":3,"type":"b"})"), 0.3);
    EXPECT_EQ(Shown(), "The Near Bank / Wet\nNight\nWave 3 / - Boss -\n");
}

TEST_F(FlowActionsTest, ASkippedMessageIsGoneAtOnce) {
    using enum BattlePanel::ToastKind;
    struct : Twins::Panel {
        void HideToast(ToastKind kind) override { Hidden = kind; }
        std::optional<ToastKind> Hidden{};
    } screen;
    // Each message must take down its own kind of toast: the banner goes with Wave, the objective
    // with Message.
    for (const auto& [message, kind] :
         {std::pair(R"({"t":"gm","sk":1,"title":"The Near Bank","look":"banner","dur":4})", Wave),
          std::pair(R"({"t":"obj","sk":1,"txt":"Hold the bridge"})", Message)}) {
        Begin(message);
        Frames(2);
        Board->Queue.SkipActions();
        EXPECT_EQ(screen.Hidden, kind);
        Wait([&] { return !Board->PerformingActions(); });
    }
}

TEST_F(FlowActionsTest, LastingChangesAlsoHappenInASkippedStory) {
    struct Help : GameView {
        Help() { Use(this); }
        ~Help() override { Forget(*this); }
        void RegisterHelpTrigger(HelpTrigger trigger) override { Last = trigger; }
        HelpTrigger Last = HelpTrigger::NA;
    } help;
    Campaign->Gold = 30;
    Skip(R"({"t":"gc","sk":1,"cmd":["freeCam","1"]},{"t":"gc","sk":1,"cmd":["zoom","1"]},
            {"t":"mus","sk":1,"lm":"crypt","lmv":60},{"t":"tut","sk":1,"tutid":"HeroDead"},
            {"t":"au","sk":1,"areas":[{"ID":7}]},{"t":"ac","sk":1,"c":{"gold":5}})");
    EXPECT_EQ(Board->Game()->GetOption("freeCam"), "1");
    // Of the two options sent, only "freeCam" is kept by the game.
    EXPECT_FALSE(Board->Game()->HasOption("zoom"));
    EXPECT_EQ(Board->MusicName, "crypt");
    EXPECT_EQ(help.Last, HelpTrigger::HeroDead);
    EXPECT_TRUE(Campaign->GetArea(7));
    EXPECT_EQ(Campaign->Gold, 30) << "money comes with its action alone";

    Play(R"({"t":"gc","cmd":["freeCam","0"]},{"t":"tut","tutid":"Nothing"},{"t":"ac","c":{"gold":5}})");
    // A value of "0" removes the option instead of storing it.
    EXPECT_FALSE(Board->Game()->HasOption("freeCam"));
    EXPECT_EQ(Campaign->Gold, 5);
    // The second argument marks the turn as an old one. Its 80 gold must not replace the 5 that
    // the player has now.
    Play(R"({"t":"ac","c":{"gold":80}})", true);
    EXPECT_EQ(Campaign->Gold, 5) << "an old turn knows old money";
}

TEST_F(FlowActionsTest, ALeaveActionLeavesTheBattleAndDropsTheActionsAfterIt) {
    // The objective after "lg" must never appear, so "back" is all that is shown.
    Begin(R"({"t":"lg"},{"t":"obj","txt":"Stay"})");
    Frames(3);
    EXPECT_FALSE(Board->IsLevelLoaded());
    EXPECT_EQ(Shown(), "back\n");
}
