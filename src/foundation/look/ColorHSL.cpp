/*
 * Converts colours between RGB and hue, saturation and lightness, and builds on this the functions
 * that lighten, saturate and compare colours. Most changes go through Changed, which converts to
 * ColorHSL, alters one part, limits it to the range from 0 to 1 and converts back. The comparisons
 * read the hue or the lightness of both colours and leave the rest aside. Alpha passes through the
 * conversions unchanged.
 */
#include "foundation/look/ColorHSL.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

// Lightness is the middle between the strongest and the weakest channel. For red 1, green 0.5 and
// blue 0 it is 0.5, the saturation is 1 / (1 + 0) = 1, and the hue is 0.5 / 6, about 0.083.
ColorHSL ColorHSL::FromColor(const engine::Color& color) {
    const float max = std::max({color.R, color.G, color.B}), min = std::min({color.R, color.G, color.B});
    ColorHSL result(0, 0, (max + min) / 2, color.A);
    // Greys have no hue. They leave here with hue and saturation 0, as the divisions below would
    // otherwise be by 0.
    if (max == min) return result;
    const float d = max - min;
    result.s = result.l > 0.5F ? d / (2 - max - min) : d / (max + min);
    // Counts in sixths of the circle: red lies at 0, green at 2 and blue at 4. If red leads and
    // blue exceeds green, the quotient is negative, and adding 6 brings it back onto the circle:
    // (1, 0, 0.5) gives -0.5 + 6 = 5.5, a hue of about 0.917.
    const float hue = max == color.R   ? (color.G - color.B) / d + (color.G < color.B ? 6.0F : 0.0F)
                      : max == color.G ? (color.B - color.R) / d + 2
                                       : (color.R - color.G) / d + 4;
    result.h = hue / 6;
    return result;
}

engine::Color ColorHSL::ToColor(const ColorHSL& color) {
    if (color.s == 0) return {color.l, color.l, color.l, color.a};
    // Stays just off pure black and white, where all channels would be equal and the hue would be
    // lost when the colour is converted back.
    const float l = color.l <= 0 ? 0.001F : color.l >= 1 ? 0.999F : color.l;
    // m2 is the strongest channel and m1 the weakest, and their sum is twice the lightness.
    // Lightness 0.5 with saturation 1 gives m2 = 1 and m1 = 0.
    const float m2 = l < 0.5F ? l * (1 + color.s) : l + color.s - l * color.s;
    const float m1 = 2 * l - m2;
    return {ExtractRGB(m1, m2, color.h + 0.33333334F), ExtractRGB(m1, m2, color.h),
            ExtractRGB(m1, m2, color.h - 0.33333334F), color.a};
}

// All three channels follow one curve, read a third of the circle apart: it rises from m1 to m2
// over the first sixth, stays at m2 up to one half, falls until two thirds and then rests at m1.
float ColorHSL::ExtractRGB(float m1, float m2, float hue) {
    // ToColor shifts the hue by a third either way, so one turn is enough to bring a hue from 0 to
    // 1 back into range.
    if (hue < 0) hue += 1;
    if (hue > 1) hue -= 1;
    if (hue * 6 < 1) return m1 + (m2 - m1) * hue * 6;
    if (hue * 2 < 1) return m2;
    if (hue * 3 < 2) return m1 + (m2 - m1) * (0.6666667F - hue) * 6;
    return m1;
}

void ColorHSL::InvertHue() {
    // Half a turn leads to the opposite hue: 0.7 becomes 1.2 and then 0.2.
    h += 0.5F;
    if (h > 1) h -= 1;
}

void ColorHSL::Invert() {
    InvertHue();
    InvertSaturation();
    InvertLightness();
}

std::string ColorHSL::ToString() const { return fmt::format("H: {} S: {} L: {} A: {}", h, s, l, a); }

namespace {

template <class Change>
engine::Color Changed(const engine::Color& color, float ColorHSL::*part, Change change) {
    ColorHSL changed(color);
    // The limit lets callers add or subtract freely without leaving the valid range. The cast is
    // there for changes that return another type, such as the int in Grayscale.
    changed.*part = std::clamp(static_cast<float>(change(changed.*part)), 0.0F, 1.0F);
    return changed;
}

// Difference on the circle of hues, from -0.5 to 0.5.
float HueDifference(const engine::Color& color, const engine::Color& other) {
    const float difference = ColorHSL(color).h - ColorHSL(other).h;
    // Removing whole turns leaves a part from 0 to 1, and a part of one half or more is shorter
    // the other way round. Hues 0.95 and 0.05 differ by 0.9, which becomes -0.1.
    const float part = difference - std::floor(difference);
    return part >= 0.5F ? part - 1 : part;
}

}  // namespace

namespace ColorExtentions {

engine::Color Lighten(const engine::Color& color, float difference) {
    return Changed(color, &ColorHSL::l, [=](float l) { return l + difference; });
}
engine::Color Darken(const engine::Color& color, float difference) { return Lighten(color, -difference); }
// `percent` is a fraction of the way that is left to white: lightness 0.6 with 0.5 gives 0.8.
// DarkenRelative goes towards black in the same way, from 0.6 to 0.3.
engine::Color LightenRelative(const engine::Color& color, float percent) {
    return Changed(color, &ColorHSL::l, [=](float l) { return l + (1 - l) * percent; });
}
engine::Color DarkenRelative(const engine::Color& color, float percent) {
    return Changed(color, &ColorHSL::l, [=](float l) { return l - l * percent; });
}
engine::Color Saturate(const engine::Color& color, float difference) {
    return Changed(color, &ColorHSL::s, [=](float s) { return s + difference; });
}
engine::Color Desaturate(const engine::Color& color, float difference) {
    return Saturate(color, -difference);
}
// Scales the saturation, so a grey stays grey, whereas Saturate would give it the hue 0, which is
// red.
engine::Color SaturateRelative(const engine::Color& color, float percent) {
    return Changed(color, &ColorHSL::s, [=](float s) { return s + s * percent; });
}
engine::Color DesaturateRelative(const engine::Color& color, float percent) {
    return SaturateRelative(color, -percent);
}
engine::Color Grayscale(const engine::Color& color) {
    return Changed(color, &ColorHSL::s, [](float) { return 0; });
}
engine::Color InvertHue(const engine::Color& color) {
    ColorHSL changed(color);
    changed.InvertHue();
    return changed;
}

float Luminosity(const engine::Color& color) { return ColorHSL(color).l; }

std::string Hex(const engine::Color& color) {
    // Rounds to the nearest step, so 0.5 becomes 127.5 and then 128, written as 80. Channels have
    // to lie between 0 and 1 to fill exactly two digits each.
    const auto byte = [](float part) { return std::lround(part * 255); };
    return fmt::format("{:02X}{:02X}{:02X}", byte(color.R), byte(color.G), byte(color.B));
}

engine::Color SelectContrasting(const engine::Color& color, const engine::Color& first,
                                const engine::Color& second) {
    const float own = Luminosity(color);
    // If both differ equally, `second` is chosen.
    return std::abs(Luminosity(first) - own) > std::abs(Luminosity(second) - own) ? first : second;
}

bool IsSimilar(const engine::Color& color, const engine::Color& other) {
    // 0.15 of the circle is 54 degrees to either side. Greys count as hue 0 here, the same as red.
    return std::abs(HueDifference(color, other)) <= 0.15F;
}
float HowSimilar(const engine::Color& color, const engine::Color& other) {
    return 2 * std::abs(HueDifference(color, other));
}

}  // namespace ColorExtentions
