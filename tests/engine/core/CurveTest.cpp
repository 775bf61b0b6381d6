/*
 * Checks the functions that turn a time into a value: curves parsed from keys, the named eases and
 * colour gradients. All are sampled at chosen times, and malformed texts must give no result.
 */
#include "engine/core/Curve.h"
#include "engine/core/Gradient.h"
#include "engine/core/Tween.h"

#include <gtest/gtest.h>

#include <map>

namespace {

using namespace engine;

TEST(CurveTest, IsSmoothBetweenKeysAndHeldOutside) {
    const auto curve = Curve::Parse("0 0, 0.5 1.2, 1 1");
    ASSERT_TRUE(curve);
    // Halfway between two flat keys the curve is halfway between their values: 0.6 at 0.25. Times
    // before the first or after the last key give that key's value.
    for (const auto& [time, value] :
         std::vector<std::pair<float, float>>{{-1, 0}, {0, 0}, {0.25f, 0.6f}, {0.5f, 1.2f}, {1, 1}, {9, 1}})
        EXPECT_NEAR(curve->At(time), value, 1e-5f) << time;
    // A straight line would reach 0.05 / 0.5 * 1.2 = 0.12 here. A flat start stays below it.
    EXPECT_LT(curve->At(0.05f), 0.12f) << "keys are flat unless they have a slope";
    EXPECT_NEAR(Curve::Line(2, 4).At(0.25f), 2.5f, 1e-5f);
    // One bad key spoils the whole text, as in "0 0, ", where the first key is good and the second
    // is empty.
    for (const char* wrong : {"", "1", "0 a", "0 0, ", "0 1 2 3 4"})
        EXPECT_FALSE(Curve::Parse(wrong)) << wrong;
}

// The numbers follow from the formulas: QuadIn gives 0.25 squared = 0.0625, and CubicOut gives 1 -
// 0.75 cubed = 0.578125. ElasticOut passes 1 on its way.
TEST(CurveTest, EachEaseHasItsCurveFrom0To1) {
    // The value of each ease after a quarter and after half of its time.
    const std::map<Ease, std::pair<float, float>> ways{{Ease::Linear, {0.25f, 0.5f}},
                                                       {Ease::QuadIn, {0.0625f, 0.25f}},
                                                       {Ease::QuadInOut, {0.125f, 0.5f}},
                                                       {Ease::CubicIn, {0.015625f, 0.125f}},
                                                       {Ease::CubicOut, {0.578125f, 0.875f}},
                                                       {Ease::CubicInOut, {0.0625f, 0.5f}},
                                                       {Ease::QuintInOut, {0.015625f, 0.5f}},
                                                       {Ease::ExpoInOut, {0.015625f, 0.5f}},
                                                       {Ease::ElasticOut, {0.911612f, 1.015625f}}};
    for (const auto& [ease, way] : ways) {
        // Both ends are compared exactly, while values between them may have rounding errors.
        EXPECT_EQ(Eased(ease, 0), 0) << static_cast<int>(ease);
        EXPECT_NEAR(Eased(ease, 0.25f), way.first, 1e-5f) << static_cast<int>(ease);
        EXPECT_NEAR(Eased(ease, 0.5f), way.second, 1e-5f) << static_cast<int>(ease);
        EXPECT_EQ(Eased(ease, 1), 1) << static_cast<int>(ease);
    }
}

TEST(CurveTest, GradientsMixColours) {
    const auto gradient = Gradient::Parse("0 #ff0000, 1 #0000ff00");
    ASSERT_TRUE(gradient);
    // The first colour has no alpha digits and counts as opaque, and the second ends in 00, so the
    // alpha halfway is 0.5.
    EXPECT_EQ(gradient->At(0.5f), (Color{0.5f, 0, 0.5f, 0.5f}));
    EXPECT_EQ(gradient->At(2), (Color{0, 0, 1, 0}));
    for (const char* wrong : {"", "#fff", "0 nocolour", "x white"})
        EXPECT_FALSE(Gradient::Parse(wrong)) << wrong;
}

}  // namespace
