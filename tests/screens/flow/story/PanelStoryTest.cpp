/*
 * Plays the story panel within a small tree of screens and checks which line shows at which
 * moment, when the battle's callback runs, and what a tap, an open message box or an early leave
 * changes. Show opens the story, with or without a callback that counts in Battles, and Pass moves
 * the time on. Line reads what the player sees, so that the tests can compare it with
 * PanelStory::Lines.
 */
#include "battle/board/BattleStory.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "gui/GuiTest.h"
#include "gui/boxes/MessageBox.h"
#include "gui/elements/UIFader.h"
#include "screens/flow/story/PanelStory.h"
#include "screens/flow/story/StoryTextSequence.h"

namespace {

class PanelStoryTest : public GuiTest {
  protected:
    void SetUp() override {
        GuiTest::SetUp();
        LoadGui(
            R"(<use template="Screen" name="Top"><GUIScreen ScreenContent="Content" DefaultChildScreen="Menu"/>
            <use template="Screen" name="Menu"><GUIScreen ScreenContent="Content"/></use>
            <use template="screens/flow/story/PanelStory"><PanelStory Pictures="Content/View; Content/Narrator"/></use></use>
            <use template="gui/boxes/MessageBox"/>)");
        At("Top").Show();
        Pass(1);
    }
    void Show(bool withBattle) {
        // Show(false) does not clear FinalCallback, it only leaves it as it is.
        if (withBattle) PanelStory::Instance->FinalCallback = [this] { ++Battles; };
        PanelStory::Instance->Show();
        Pass(3.5);
    }
    // Twenty frames make a second, so 3.5 seconds are 70 frames. A part of a frame is cut off:
    // 0.04 seconds would pass no frame at all.
    static void Pass(double seconds) { Frames(static_cast<int>(seconds * 20), 0.05); }
    static std::string Line() {
        const engine::Ref<engine::Label>& line = PanelStory::Instance->TextSequence->Text;
        // A hidden label counts as no line, even if it still holds words.
        return line->Host().IsActiveInTree() ? line->ShownText() : "";
    }
    static void TapAnywhere() { Tap({500, 250}); }
    int Battles = 0;
};

TEST_F(PanelStoryTest, TheBattleBeginsOnceAfterTheLastLine) {
    Show(true);
    StoryTextSequence& narrator = *PanelStory::Instance->TextSequence;
    for (size_t i = 0; i < PanelStory::Lines.size(); ++i) {
        EXPECT_EQ(Line(), PanelStory::Lines[i]);
        // The picture counts its lines from 1, the list from 0.
        EXPECT_EQ(PanelStory::Instance->Pictures.front()->Get("Line"), i + 1)
            << "the view goes with the words";
        EXPECT_EQ(Battles, 0);
        // A line stays for the longer of the fixed duration and the time needed to read it. The
        // test looks half a second before that ends, then lets the rest and both fades pass, with
        // 0.2 seconds to spare, to meet the next line.
        const double read = std::max(narrator.LineDuration, BattleStory::SecondsToRead(Line()));
        Pass(read - 0.5);
        EXPECT_EQ(Line(), PanelStory::Lines[i]);
        Pass(0.5 + narrator.FadeInDelay + narrator.FadeOutTime + 0.2);
    }
    EXPECT_EQ(At<engine::Image>("Dusk").Color().A, 1) << "black before the battle loads";
    Pass(1.2);
    EXPECT_EQ(Battles, 1);
    EXPECT_EQ(GUIRoot::Instance->SceneFader->Opacity(), 1);
    // A long wait shows that the callback does not run a second time.
    Pass(30);
    EXPECT_EQ(Battles, 1);
}

TEST_F(PanelStoryTest, ATapGoesOnToTheNextLineButNotPastTheLast) {
    Show(false);
    for (size_t i = 1; i < PanelStory::Lines.size(); ++i) {
        TapAnywhere();
        // A second tap right after the first must not skip a line: after both, the story stands at
        // line i and not at i + 1.
        TapAnywhere();
        Pass(0.6);
        EXPECT_EQ(Line(), PanelStory::Lines[i]);
    }
    TapAnywhere();
    Pass(1);
    EXPECT_EQ(Line(), PanelStory::Lines.back());
    Pass(9);
    EXPECT_EQ(GUIScreen::CurrentActiveScreen(), &At("Menu")) << "back, without a battle to begin";
}

TEST_F(PanelStoryTest, WaitsWhileABoxIsOpen) {
    Show(true);
    MessageBox::Instance->Show("Chat", "Where is everybody?", false, [] {});
    // A minute would be enough for several lines, but the box holds the story at its first one.
    Pass(60);
    MessageBox::Instance->ClickOK();
    Pass(1);
    EXPECT_EQ(Line(), PanelStory::Lines.front());
    EXPECT_EQ(Battles, 0);
}

TEST_F(PanelStoryTest, AStoryThatIsLeftEarlyBeginsNoBattle) {
    const auto leave = [] {
        PanelStory::Instance->ClickBack();
        // The wait gives a callback that is still pending the time to run, so that Battles would
        // show it.
        Pass(60);
    };
    Show(true);
    leave();
    Show(true);
    for (size_t i = 1; i < PanelStory::Lines.size(); ++i) {
        TapAnywhere();
        Pass(0.4);
    }
    Pass(4.2);  // the battle is about to begin
    leave();
    EXPECT_EQ(Battles, 0);
    Show(false);
    EXPECT_EQ(Line(), PanelStory::Lines.front()) << "from the beginning";
}

}  // namespace
