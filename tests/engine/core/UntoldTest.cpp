/*
 * Checks when changes kept back by a holder are handed over: at a pause, at a change of scenes, on
 * demand, or some time after the last request.
 */
#include "engine/core/Component.h"
#include "engine/core/Untold.h"
#include "engine/core/World.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

class UntoldTest : public testing::Test {
  protected:
    void SetUp() override {
        Untold::Keep(Holder, [this] { ++Told; });
    }
    void TearDown() override { World::Instance().Reset(); }
    static void Pass(double seconds) {
        // The margin of 0.01 absorbs rounding, so 0.7 gives seven frames, not eight.
        for (; seconds > 0.01; seconds -= 0.1) World::Instance().Frame(0.1);
    }

    Component& Holder = Object::Create("Holder").Add<Component>();
    int Told = 0;
};

TEST_F(UntoldTest, ChangesAreHandedOverAtAPauseAndAtAChangeOfScenes) {
    World::Instance().TellPaused(true);
    EXPECT_EQ(Told, 1);
    World::Instance().TellPaused(false);
    EXPECT_EQ(Told, 1);
    World::Instance().ChangeScene([] {});
    Pass(0.1);
    EXPECT_EQ(Told, 2) << "with the old scene";
    Untold::TellAll();
    EXPECT_EQ(Told, 2) << "its holder is gone";
}

TEST_F(UntoldTest, SeveralTapsAreHandedOverOnceAfterTheLast) {
    // Pass runs after every tap, the last included. Each tap restarts the wait, so 2.1 seconds go
    // by without a call.
    for (int tap = 0; tap < 3; ++tap, Pass(0.7)) Untold::TellSoon(Holder);
    EXPECT_EQ(Told, 0);
    Pass(0.5);
    EXPECT_EQ(Told, 1);
    Untold::TellSoon(Holder);
    Untold::TellAll();
    Pass(2);
    EXPECT_EQ(Told, 2) << "not once more";
}

TEST_F(UntoldTest, IsUnderWayUntilTheRequestIsSent) {
    bool isSent = false;
    Untold::WaitFor(Holder, [&] { return !isSent; });
    EXPECT_TRUE(Untold::IsUnderWay());
    // No frame passes in between, so the condition must be asked anew by IsUnderWay.
    isSent = true;
    EXPECT_FALSE(Untold::IsUnderWay());
}

}  // namespace
