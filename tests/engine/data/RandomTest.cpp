/*
 * Checks the shared random generator: the limits of its ranges, and that the same seed repeats the
 * same mixed sequence of floats and ints.
 */
#include "engine/data/Random.h"

#include <gtest/gtest.h>

#include <limits>
#include <set>
#include <vector>

using namespace engine;

TEST(Random, IntsLeaveOutTheirUpperEnd) {
    std::set<int> seen;
    for (int i = 0; i < 1000; ++i) seen.insert(Random::Int(-1, 2));
    EXPECT_EQ(seen, (std::set{-1, 0, 1}));
    // An empty or reversed range gives its lower end.
    EXPECT_EQ(Random::Int(5, 5), 5);
    EXPECT_EQ(Random::Int(5, 2), 5);
    // The width of this range, 4294967295, does not fit an int and must not overflow.
    Random::Int(std::numeric_limits<int>::min(), std::numeric_limits<int>::max());
}

TEST(Random, ASeedRepeatsTheNumbers) {
    const auto draw = [] {
        std::vector<float> numbers;
        for (int i = 0; i < 20; ++i) numbers.push_back(Random::Float(-2, 3) + Random::Int(0, 100));
        return numbers;
    };
    Random::Seed(7);
    const auto first = draw();
    // Without a new seed the sequence goes on, so the second draw differs.
    EXPECT_NE(draw(), first);
    Random::Seed(7);
    EXPECT_EQ(draw(), first);
    for (int i = 0; i < 1000; ++i) {
        const float number = Random::Float(-2, 3);
        EXPECT_TRUE(number >= -2 && number <= 3);
    }
}
