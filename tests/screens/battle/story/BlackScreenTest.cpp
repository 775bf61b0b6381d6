/*
 * Checks when the black screen of a story calls back and when it goes. Each callback adds its
 * letter to Said, so the string shows which screens ended, in what order and how often. Times are
 * checked from both sides, just before and just after the moment, because fading adds to the time
 * asked for.
 */
#include "battle/board/BattleStory.h"
#include "engine/ui/Label.h"
#include "screens/battle/PanelTest.h"
#include "screens/battle/story/BlackScreen.h"

namespace {

class BlackScreenTest : public PanelTest {
  protected:
    void SetUp() override {
        PanelTest::SetUp();
        Show();
    }
    static BattleStory& Story() { return BattleStory::Instance(); }
    BattleStory::Callback Says(char name) {
        return [this, name] { Said += name; };
    }
    // Steps of 0.05 seconds; adding 0.5 rounds to the nearest frame, so an inexact product loses
    // none.
    static void Pass(double seconds) { Frames(static_cast<int>(seconds * 20 + 0.5), 0.05); }
    static void TapAnywhere() { Tap(glm::vec2(960, 540)); }
    static std::string Line() { return Text(BlackScreen::Instance->Text); }

    std::string Said{};
};

TEST_F(BlackScreenTest, EndsAfterItsTimeOrByATap) {
    Story().ShowBlack(2, "Halfway across", Says('a'));
    Pass(2.4);
    EXPECT_EQ(Line(), "Halfway across");
    EXPECT_EQ(Said, "");
    Pass(0.3);
    EXPECT_EQ(Said, "a");
    EXPECT_FALSE(Story().IsBlack());

    Story().ShowBlack(2, "", Says('b'));
    Pass(0.7);
    EXPECT_EQ(Line(), "") << "the old words stay away";
    // Ends the two seconds early, and the long wait below proves that the time limit does not call
    // back as well.
    TapAnywhere();
    Pass(0.6);
    EXPECT_EQ(Said, "ab");
    Pass(3);
    EXPECT_EQ(Said, "ab") << "once";
}

TEST_F(BlackScreenTest, StaysUntilItIsHidden) {
    int taps = 0;
    // A wait for a tap lies under the black screen, to see who gets the tap.
    ThePanel->ModalEnable([&taps] { ++taps; }, 0);
    // With -1 there is no time limit, and the callback tells that all is black, here between 0.4
    // and 0.6 seconds.
    Story().ShowBlack(-1, "Nobody", Says('a'));
    Pass(0.4);
    EXPECT_EQ(Said, "");
    Pass(0.2);
    EXPECT_EQ(Said, "a");
    Story().ShowBlack(-1, "", Says('b'));
    EXPECT_EQ(Said, "ab") << "all is black already";
    EXPECT_EQ(Line(), "Nobody");
    TapAnywhere();
    EXPECT_EQ(taps, 1) << "whoever waits for a tap below gets it";
    Story().HideBlack();
    EXPECT_TRUE(Story().IsBlack()) << "while it goes";
    Pass(0.6);
    EXPECT_FALSE(Story().IsBlack());
}

// Neither "a" nor "b" is ever said: each screen is replaced before it has ended, the second one
// even while it fades.
TEST_F(BlackScreenTest, AnOlderBlackScreenDoesNotEndANewerOne) {
    Story().ShowBlack(1, "One", Says('a'));
    Pass(0.8);
    Story().ShowBlack(2, "Two", Says('b'));
    Pass(1.8);
    EXPECT_EQ(Said, "");
    Pass(0.4);  // the black screen is fading out
    Story().ShowBlack(1, "Three", Says('c'));
    Pass(0.9);
    EXPECT_EQ(Said, "");
    EXPECT_EQ(Line(), "Three");
    Pass(0.7);
    EXPECT_EQ(Said, "c");
}

TEST_F(BlackScreenTest, LeavingABattleEndsOnlyItsOwnBlackScreen) {
    Story().ShowBlack(5, "", Says('a'));
    Pass(1);
    ThePanel->Hide();
    Pass(1);
    EXPECT_FALSE(Story().IsBlack());
    // Longer than the rest of the five seconds, so a callback still pending would have been heard.
    Pass(6);
    EXPECT_EQ(Said, "");
    Story().ShowBlackInstant();  // the next battle may ask for black before its panel shows
    ThePanel->Show();
    Pass(1);
    EXPECT_TRUE(Story().IsBlack());
}

}  // namespace
