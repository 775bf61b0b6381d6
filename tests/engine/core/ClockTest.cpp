/*
 * Checks how real time and game time advance with each frame. Real time takes in suspensions and
 * missed time, while game time is scaled by speed and pause. Each test resets the world, so times
 * begin at 0.
 */
#include "engine/core/Clock.h"
#include "engine/core/World.h"

#include <gtest/gtest.h>

namespace {

using namespace engine;

struct ClockTest : testing::Test {
    void TearDown() override { World::Instance().Reset(); }
};

TEST_F(ClockTest, SuspensionsAndMissedTimeCountInRealTimeButNotInGameTime) {
    const Clock::Ticks start = Clock::UtcNow();
    // An hour passes in real time, but game time goes on by just the 0.1 given as second argument.
    World::Instance().Frame(3600, 0.1);
    EXPECT_DOUBLE_EQ(Clock::UnscaledTime(), 3600);
    EXPECT_EQ(Clock::UtcNow() - start, 3600 * Clock::TicksPerSecond);
    EXPECT_FLOAT_EQ(Clock::UnscaledDelta(), 3600);
    EXPECT_DOUBLE_EQ(Clock::Time(), 0.1);
    EXPECT_FLOAT_EQ(Clock::Delta(), 0.1F);
    Clock::Miss(0.5);
    World::Instance().Frame(0.1);
    // 3600 + 0.5 missed + 0.1 for the frame. The delta leaves out the missed part.
    EXPECT_DOUBLE_EQ(Clock::UnscaledTime(), 3600.6);
    EXPECT_FLOAT_EQ(Clock::UnscaledDelta(), 0.1F);
}

TEST_F(ClockTest, SpeedAndPauseAreTwoFactorsAndANewSceneResetsBoth) {
    Clock::SetSpeed(3);
    World::Instance().Frame(1);
    EXPECT_DOUBLE_EQ(Clock::Time(), 3);
    Clock::SetPause(0);
    Clock::SetSpeed(1);  // a battle action that ends resets the speed, but not the pause
    World::Instance().Frame(1);
    EXPECT_DOUBLE_EQ(Clock::Time(), 3);
    Clock::SetSpeed(3);
    World::Instance().ChangeScene([] {});
    // This frame still runs paused and then changes the scene. The next counts at speed 1, so 3 +
    // 0 + 1 = 4.
    World::Instance().Frame(1);
    World::Instance().Frame(1);
    EXPECT_DOUBLE_EQ(Clock::Time(), 4);
}

}  // namespace
