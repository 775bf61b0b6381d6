/*
 * Checks the operations on masks with shapes whose answers can be worked out by hand: distance to
 * the border, closing of gaps, numbering of parts and filling of outlines. Planes hold 1 for
 * covered pixels and 0 for the rest.
 */
#include "common/Plane.h"

#include <gtest/gtest.h>

using art::Plane;

namespace {

// A mask from text: '#' is a covered pixel.
Plane Draw(const std::vector<std::string>& rows) {
    Plane plane(int(rows[0].size()), int(rows.size()));
    for (int y = 0; y < plane.Height; ++y)
        for (int x = 0; x < plane.Width; ++x) plane.At(x, y) = rows[size_t(y)][size_t(x)] == '#' ? 1 : 0;
    return plane;
}

}  // namespace

TEST(PlaneTest, DistanceCountsFromTheBorder) {
    Plane disc(64, 64);
    for (int y = 0; y < 64; ++y)
        for (int x = 0; x < 64; ++x) disc.At(x, y) = glm::length(glm::vec2(x, y) - 32.0f) < 20 ? 1 : 0;
    const Plane distance = art::Distance(disc);
    EXPECT_NEAR(distance.At(32, 32), 20, 1);
    // This point is 15 from the middle of a disc of radius 20, so 5 inside the border. The next is
    // 28 away, and outside counts as negative: 20 - 28 = -8.
    EXPECT_NEAR(distance.At(32, 17), 5, 1);
    EXPECT_NEAR(distance.At(60, 32), -8, 1);
}

TEST(PlaneTest, ClosingFillsNarrowGapsAndLeavesWideOnes) {
    Plane bars(60, 40);
    for (int y = 0; y < 40; ++y)
        for (int x = 0; x < 60; ++x)
            bars.At(x, y) = (x >= 5 && x < 18) || (x >= 21 && x < 34) || x >= 50 ? 1 : 0;
    const Plane closed = art::Closed(bars, 6);
    EXPECT_GT(closed.At(19, 20), 0.9f);
    EXPECT_LT(closed.At(42, 20), 0.1f);
}

TEST(PlaneTest, PartsAreCountedFromTheLargest) {
    const Plane plane =
        Draw({"..........", ".#...###..", ".....###..", "..........", ".##.......", ".........."});
    const std::vector<int> parts = art::Parts(plane);
    // Numbers are stored row by row, 10 to a row. The parts have 6, 2 and 1 pixels and get 0, 1
    // and 2 in that order; uncovered pixels get -1.
    const auto part = [&](int x, int y) { return parts[size_t(y) * 10 + size_t(x)]; };
    EXPECT_EQ(part(6, 1), 0);
    EXPECT_EQ(part(1, 4), 1);
    EXPECT_EQ(part(1, 1), 2);
    EXPECT_EQ(part(3, 3), -1);
}

TEST(PlaneTest, FillingClosesWhatAnOutlineEncloses) {
    const Plane ring = Draw({".......", ".#####.", ".#...#.", ".#...#.", ".#####.", "......."});
    const Plane filled = art::Filled(ring);
    EXPECT_EQ(filled.At(3, 2), 1);
    // The corner is uncovered too, but it is joined to the edge of the plane and so is not
    // enclosed.
    EXPECT_EQ(filled.At(0, 0), 0);
}
