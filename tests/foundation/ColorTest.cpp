/*
 * Checks colour conversion to hue, saturation and lightness, the helpers built around it,
 * blending, and a fade over time. The conversions and blends are compared as plain values, with a
 * small tolerance for rounding. The fade instead needs the world to be stepped frame by frame,
 * because its callback delivers a new colour as time passes.
 */
#include "engine/core/World.h"
#include "foundation/look/ColorHSL.h"
#include "foundation/look/ColorHelper.h"
#include "support/ExpectedLog.h"

namespace {

using engine::Color;

// The tolerance of 0.002 is about half of one step in 255. Alpha gets only float rounding.
void ExpectNear(const Color& color, const Color& expected) {
    EXPECT_NEAR(color.R, expected.R, 0.002F);
    EXPECT_NEAR(color.G, expected.G, 0.002F);
    EXPECT_NEAR(color.B, expected.B, 0.002F);
    EXPECT_FLOAT_EQ(color.A, expected.A);
}

TEST(Colors, ColorsConvertToHueSaturationAndLightnessAndBack) {
    // Hue is a fraction of a full turn: blue lies at 240 of 360 degrees, which is 2/3.
    EXPECT_FLOAT_EQ(ColorHSL::FromColor({0, 0, 1, 1}).h, 2.0F / 3);
    const ColorHSL red = ColorHSL::FromColor({1, 0, 0, 1});
    EXPECT_FLOAT_EQ(red.h, 0);
    EXPECT_FLOAT_EQ(red.s, 1);
    EXPECT_FLOAT_EQ(red.l, 0.5F);
    for (const Color& color : {Color{0.2F, 0.4F, 0.6F, 0.5F}, {0.9F, 0.1F, 0.3F, 1}, {0.5F, 0.5F, 0.5F, 1}})
        ExpectNear(ColorHSL::ToColor(ColorHSL::FromColor(color)), color);
    ExpectNear(ColorHSL::ToColor({0, 1, 1, 1}), {1, 0.998F, 0.998F, 1});
}

TEST(Colors, ColorsAreLightenedAndCompared) {
    // Black has lightness 0, so a mere multiplication would leave it black; 0.07 has to be added.
    EXPECT_NEAR(ColorHSL::FromColor(ColorExtentions::LightenRelative(Color::Black(), 0.07F)).l, 0.07F,
                0.001F);
    ExpectNear(ColorExtentions::LightenRelative(Color::White(), 0.5F), Color::White());
    // Hues 0.95 and 0.05 differ by 0.9 as numbers but by only 0.1 around the circle, across red at
    // 0.
    const Color nearRed = ColorHSL::ToColor({0.95F, 1, 0.5F, 1}),
                alsoRed = ColorHSL::ToColor({0.05F, 1, 0.5F, 1});
    EXPECT_TRUE(ColorExtentions::IsSimilar(nearRed, alsoRed));
    EXPECT_FALSE(ColorExtentions::IsSimilar(nearRed, {0, 1, 1, 1}));
    EXPECT_EQ(ColorExtentions::SelectContrasting(Color::Black(), {0.2F, 0.2F, 0.2F, 1}, Color::White()),
              Color::White());
}

TEST(Colors, AreMixedByBlendStyle) {
    const Color a{0.25F, 0.75F, 1, 0.5F}, b{0.5F, 0.5F, 0.5F, 0.5F};
    // For red, Multiply gives 0.25 * 0.5 = 0.125, Screen 1 - 0.75 * 0.5 = 0.625, and Difference
    // |0.25 - 0.5| = 0.25. Difference and Negation leave alpha at 0.5. The unnamed style 9 yields
    // white.
    const std::pair<BlendStyle, Color> cases[] = {{BlendStyle::Multiply, {0.125F, 0.375F, 0.5F, 0.25F}},
                                                  {BlendStyle::Screen, {0.625F, 0.875F, 1, 0.75F}},
                                                  {BlendStyle::Overlay, {0.25F, 0.875F, 1, 0.5F}},
                                                  {BlendStyle::Difference, {0.25F, 0.25F, 0.5F, 0.5F}},
                                                  {BlendStyle::Negation, {0.75F, 0.75F, 0.5F, 0.5F}},
                                                  {BlendStyle(9), Color::White()}};
    for (const auto& [style, mixed] : cases) ExpectNear(ColorHelper::Blend(a, b, style), mixed);
}

TEST(Colors, AFadeEndsAtItsTarget) {
    Color shown = Color::Black();
    // The callback holds shown by reference, so the fade has to finish before this test returns.
    ColorHelper::LerpOverTime([&](const Color& color) { shown = color; }, Color::Black(), Color::White(), 1);
    const auto run = [](int frames) {
        for (int i = 0; i < frames; ++i) engine::World::Instance().Frame(0.1);
    };
    run(6);
    EXPECT_GT(shown.R, 0.2F);
    EXPECT_LT(shown.R, 0.9F);
    // Now 1.4 s have passed, beyond the fade's length of 1. The exact comparison requires the last
    // colour to be the target itself.
    run(8);
    EXPECT_EQ(shown, Color::White());
}

}  // namespace
