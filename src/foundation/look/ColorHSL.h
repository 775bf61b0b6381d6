#pragma once
#include "engine/core/Color.h"

#include <string>

// A colour as hue, saturation and lightness, each from 0 to 1.
struct ColorHSL {
    float h = 0, s = 0, l = 0, a = 1;

    ColorHSL() = default;
    ColorHSL(float hue, float saturation, float lightness, float alpha)
        : h(hue), s(saturation), l(lightness), a(alpha) {}
    ColorHSL(const engine::Color& color) { *this = FromColor(color); }
    operator engine::Color() const { return ToColor(*this); }

    static ColorHSL FromColor(const engine::Color& color);
    static engine::Color ToColor(const ColorHSL& color);
    static float ExtractRGB(float m1, float m2, float hue);
    void Invert();
    void InvertHue();
    void InvertLightness() { l = 1 - l; }
    void InvertSaturation() { s = 1 - s; }
    std::string ToString() const;
};

namespace ColorExtentions {

engine::Color Lighten(const engine::Color& color, float difference);
engine::Color Darken(const engine::Color& color, float difference);
engine::Color LightenRelative(const engine::Color& color, float percent);
engine::Color DarkenRelative(const engine::Color& color, float percent);
engine::Color Saturate(const engine::Color& color, float difference);
engine::Color Desaturate(const engine::Color& color, float difference);
engine::Color SaturateRelative(const engine::Color& color, float percent);
engine::Color DesaturateRelative(const engine::Color& color, float percent);
engine::Color Grayscale(const engine::Color& color);
engine::Color InvertHue(const engine::Color& color);
float Luminosity(const engine::Color& color);
std::string Hex(const engine::Color& color);  // "RRGGBB", for the colour tags of labels
// Returns `first` or `second`, whichever differs more from the colour in lightness.
engine::Color SelectContrasting(const engine::Color& color, const engine::Color& first,
                                const engine::Color& second);
bool IsSimilar(const engine::Color& color, const engine::Color& other);    // compares only the hues
float HowSimilar(const engine::Color& color, const engine::Color& other);  // 0: the same hue, 1: opposite

}  // namespace ColorExtentions
