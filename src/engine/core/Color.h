#pragma once
#include <glm/vec4.hpp>
#include <optional>
#include <string_view>

namespace engine {

struct Color {
    float R = 1, G = 1, B = 1, A = 1;

    static constexpr Color White() { return {}; }
    static constexpr Color Black() { return {0, 0, 0, 1}; }
    static constexpr Color Clear() { return {1, 1, 1, 0}; }
    // "#RGB", "#RRGGBB", "#RRGGBBAA" (the sign may be missing), or a name of the palette. None for anything
    // else.
    static std::optional<Color> Parse(std::string_view text);
    // Gives a colour a name that authored files use.
    static void Name(std::string_view name, Color color);
    static void LoadPalette();  // reads styles/palette.xml

    Color WithAlpha(float alpha) const { return {R, G, B, alpha}; }
    glm::vec4 Vector() const { return {R, G, B, A}; }
    friend bool operator==(const Color&, const Color&) = default;
    friend Color operator*(Color a, Color b) { return {a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A}; }
};
Color Lerp(Color a, Color b, float t);  // t is held within 0 and 1

}  // namespace engine
