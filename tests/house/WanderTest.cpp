// Players who tap at random; scripts/wander plays more of them.
#include "house/Roamer.h"
#include "house/Wanderer.h"

#include <gtest/gtest.h>

namespace {

class Wandering : public testing::TestWithParam<uint32_t> {};

TEST_P(Wandering, LeadsThroughABattleIntoTheNext) {
    // The seed is part of the path, so that failures of different seeds keep their own picture and
    // log.
    const std::string folder = SOURCE_DIR "/build/wander/" + std::to_string(GetParam());
    // Play counts battles as they begin and stops once the count exceeds 1, so this ends at the
    // start of the second battle. An empty string means that nothing went wrong.
    EXPECT_EQ(Wanderer(GetParam()).Play(1, folder), "") << "picture and log: " << folder;
}

TEST_P(Wandering, FindsBackFromEverywhere) {
    // The prefix keeps this folder apart from the one that the test above uses for the same seed.
    const std::string folder = SOURCE_DIR "/build/wander/stories-" + std::to_string(GetParam());
    EXPECT_EQ(Roamer(GetParam()).Play(3, folder), "") << "picture and log: " << folder;
}

INSTANTIATE_TEST_SUITE_P(Seeds, Wandering, testing::Values(1, 2, 3));

TEST(EveryBox, ClosesInEveryWayThatItHas) {
    const std::string folder = SOURCE_DIR "/build/wander/boxes";
    EXPECT_EQ(Roamer(1).CloseEveryBox(folder), "") << "picture and log: " << folder;
}

TEST(EveryBox, OfAMorningClosesInEveryWayThatItHas) {
    const std::string folder = SOURCE_DIR "/build/wander/morning";
    EXPECT_EQ(Roamer(1).CloseEveryBoxOfAMorning(folder), "") << "picture and log: " << folder;
}

TEST(EveryBox, OfABattleClosesInEveryWayThatItHas) {
    const std::string folder = SOURCE_DIR "/build/wander/battle";
    EXPECT_EQ(Roamer(1).CloseEveryBoxOfABattle(folder), "") << "picture and log: " << folder;
}

// The parameter: which of 8 parts of the screens and boxes the test visits.
class EveryControlTwice : public testing::TestWithParam<size_t> {};

TEST_P(EveryControlTwice, OrdersNoMoreThanOneTap) {
    const std::string folder = SOURCE_DIR "/build/wander/twice-" + std::to_string(GetParam());
    EXPECT_EQ(Roamer(1).TapEverythingTwice(folder, GetParam(), 8), "") << "picture and log: " << folder;
}

// Range leaves out its end and gives 0 to 7. It must match the 8 passed to TapEverythingTwice, or
// some parts would be skipped or asked for that do not exist.
INSTANTIATE_TEST_SUITE_P(Parts, EveryControlTwice, testing::Range<size_t>(0, 8));

TEST(EveryControl, HasRoomForAFingerOnAPhone) {
    const std::string folder = SOURCE_DIR "/build/wander/controls";
    EXPECT_EQ(Roamer(1, {"--size", "1560x720"}).MeasureControls(folder), "")
        << "width and height, in fingertips; picture and log: " << folder;
}

}  // namespace
