/*
 * Feeds raw events to Input and checks the state that it shows after each Step. Events wait
 * between steps, and one Step may take in several of them but shows at most one change of the
 * touch.
 */
#include "engine/input/Input.h"

#include <gtest/gtest.h>

namespace {

using namespace engine;
using Kind = InputEvent::Kind;

class InputTest : public testing::Test {
  protected:
    // Input is static and shared by all tests, so it is emptied on both sides of each one.
    void SetUp() override { Input::Clear(); }
    void TearDown() override { Input::Clear(); }

    static void Feed(Kind what, float x) { Input::Feed({.What = what, .Position = {x, 0}}); }
    static void Feed(Kind what, Key key) { Input::Feed({.What = what, .Key = key}); }
    static void ExpectTouch(TouchPhase phase, float x) {
        // The step belongs to the check: four calls in a row look at four frames.
        Input::Step();
        ASSERT_EQ(Input::TouchCount(), 1);
        EXPECT_EQ(Input::FirstTouch().Phase, phase);
        EXPECT_EQ(Input::FirstTouch().Position.x, x);
    }
};

TEST_F(InputTest, ASlowFrameKeepsThePlacesOfAPressAndARelease) {
    // The move to 5 comes before the press and starts nothing. The first step stops at the press
    // at 10, the second takes the moves to 50 and 60 together with the release at 70, and the
    // press at 95 is left for the third.
    Feed(Kind::Move, 5);
    Feed(Kind::Press, 10);
    Feed(Kind::Move, 50);
    Feed(Kind::Move, 60);
    Feed(Kind::Release, 70);
    Feed(Kind::Move, 90);
    Feed(Kind::Press, 95);
    ExpectTouch(TouchPhase::Began, 10);
    ExpectTouch(TouchPhase::Ended, 70);
    ExpectTouch(TouchPhase::Began, 95);
    ExpectTouch(TouchPhase::Still, 95);
}

TEST_F(InputTest, AHeldKeyGoesDownOnceButTypesOn) {
    // The second round sends KeyDown without a KeyUp between, as a repeating key does.
    for (const bool first : {true, false}) {
        Feed(Kind::KeyDown, Key::Escape);
        Input::Step();
        EXPECT_EQ(Input::WentDown(Key::Escape), first);
        EXPECT_TRUE(Input::IsHeld(Key::Escape));
        EXPECT_EQ(Input::TakeTyping().size(), 1);
    }
    Feed(Kind::KeyUp, Key::Escape);
    Feed(Kind::KeyDown, Key::Escape);
    Input::Step();
    EXPECT_TRUE(Input::WentDown(Key::Escape));
}

TEST_F(InputTest, ASuspensionCancelsTheTouchAndWaitingEvents) {
    Feed(Kind::Press, 10);
    Input::CancelAll();
    Input::Step();
    EXPECT_EQ(Input::TouchCount(), 0) << "a press that nobody has seen yet";
    Feed(Kind::Press, 10);
    Input::Step();
    // This release still waits when everything is cancelled. It is dropped, so the touch ends as
    // Cancelled at 10 and not as Ended at 20.
    Feed(Kind::Release, 20);
    Input::CancelAll();
    ExpectTouch(TouchPhase::Cancelled, 10);
    Input::Step();
    EXPECT_EQ(Input::TouchCount(), 0);
}

}  // namespace
