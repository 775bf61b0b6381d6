/*
 * Checks how a battle waits for a tap: ModalEnable starts a wait and returns its ID, and a tap or
 * the time limit ends it through the callback. The tests count these callbacks in Taps and watch
 * two objects of the panel, the modal screen and the reminder to tap.
 */
#include "engine/core/Clock.h"
#include "engine/core/Prototype.h"
#include "gui/GuiTest.h"
#include "screens/battle/panel/PanelInGame.h"
#include "screens/battle/story/TextBoxAnchor.h"

namespace {

class TapWaitTest : public GuiTest {
  protected:
    void SetUp() override {
        GuiTest::SetUp();
        LoadGui(R"(<use template="screens/battle/panel/PanelInGame"/>)");
        At("PanelInGame").Show();
        Frames(30);
    }
    static BattlePanel& Panel() { return BattlePanel::Instance(); }
    static void TapAnywhere() { Tap({500, 250}); }
    static bool IsUp() { return PanelInGame::Instance->ModalScreen->IsActive(); }
    static bool IsReminded() { return PanelInGame::Instance->LabelClickToContinue->Host().IsActiveInTree(); }
    BattlePanel::Callback Counts() {
        return [this] { ++Taps; };
    }
    int Taps = 0;
};

TEST_F(TapWaitTest, EndsOnceByATapOrByItsTimeAlsoInAPause) {
    // A time of 0 sets no limit: the wait outlasts the 19 seconds below and ends by the tap.
    const int32_t first = Panel().ModalEnable(Counts(), 0);
    Frames(90, 0.1);
    EXPECT_FALSE(IsReminded()) << "nobody has said anything";
    TextBoxAnchor::Instance->AddTextBox("The bells ring at noon.");
    Frames(10, 0.1);
    EXPECT_FALSE(IsReminded());
    // One second after the text box there is no reminder yet; nine seconds later there is.
    Frames(90, 0.1);
    EXPECT_EQ(Taps, 0);
    EXPECT_TRUE(IsReminded());
    TapAnywhere();
    EXPECT_EQ(Taps, 1) << "in the frame that gets the release";
    EXPECT_FALSE(IsReminded());
    TapAnywhere();
    EXPECT_EQ(Taps, 1);
    EXPECT_TRUE(IsUp()) << "until somebody ends the wait";

    // The game clock stands still, yet the limit of one second still runs out: not after 0.9
    // seconds, but within the next three.
    engine::Clock::SetSpeed(0);
    EXPECT_NE(Panel().ModalEnable(Counts(), 1), first);
    Frames(9, 0.1);
    EXPECT_EQ(Taps, 1);
    Frames(30, 0.1);
    EXPECT_EQ(Taps, 2);
    Panel().ModalDisable();
    EXPECT_FALSE(IsUp());
}

TEST_F(TapWaitTest, TheSecondOfTwoQuickTapsSkipsNoLine) {
    TextBoxAnchor::Instance->AddTextBox("The bells ring at noon.");
    Frames(10, 0.1);
    const auto tapQuickly = [] {
        Poke({500, 250});
        Release({500, 250});
    };
    // The first wait starts the second from its callback. Without a short pause in between, the
    // second of two quick taps would end that one too, and Taps would be 1 already.
    Panel().ModalEnable([this] { Panel().ModalEnable(Counts(), 0); }, 0);
    Frames(10, 0.1);
    tapQuickly();
    tapQuickly();
    EXPECT_EQ(Taps, 0);
    Frames(10, 0.1);
    tapQuickly();
    EXPECT_EQ(Taps, 1);
}

TEST_F(TapWaitTest, TheReminderToTapGoesWhenTheBattleIsOver) {
    Panel().LetRead(Counts(), -1);
    EXPECT_TRUE(IsReminded());
    Panel().ModalEnable({}, 0);
    Panel().EndPlay();
    EXPECT_FALSE(IsReminded());
}

TEST_F(TapWaitTest, EndingAnOldWaitLeavesALaterOneAlone) {
    const int32_t info = Panel().ModalEnable({}, 0);
    const int32_t action = Panel().ModalEnable(Counts(), 0);
    // An ID that is no longer the latest changes nothing, so the later wait still gets its tap.
    // Without an ID, ModalDisable ends whichever wait is on.
    Panel().ModalDisable(info);
    TapAnywhere();
    EXPECT_EQ(Taps, 1);
    Panel().ModalDisable(action);
    EXPECT_FALSE(IsUp());
}

}  // namespace
