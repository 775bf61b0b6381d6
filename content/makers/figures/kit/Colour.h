/*
 * Gives colours arithmetic per channel and a set of constants built from hex codes at compile
 * time. Sums and products may leave the range 0 to 1, since no operator clamps; code that needs
 * the range calls Clamped() on the result. The compound operators go through the plain ones, so
 * both give the same values.
 */
#pragma once

#include <glm/glm.hpp>

// A colour as the screen shows it, each part from 0 to 1. `art::Light` is the light that gives such a colour.
struct Colour {
    constexpr Colour() = default;
    // Explicit, so that a bare float doesn't become a grey unasked: `colour + 0.5f` does not
    // compile.
    constexpr explicit Colour(float grey) : Red(grey), Green(grey), Blue(grey) {}
    constexpr Colour(float red, float green, float blue) : Red(red), Green(green), Blue(blue) {}
    constexpr explicit Colour(glm::vec3 parts) : Red(parts.x), Green(parts.y), Blue(parts.z) {}

    constexpr glm::vec3 Parts() const { return {Red, Green, Blue}; }
    Colour Clamped() const { return Colour(glm::clamp(Parts(), 0.0f, 1.0f)); }

    Colour& operator+=(Colour other);
    Colour& operator*=(Colour other);

    float Red = 0, Green = 0, Blue = 0;
};

constexpr Colour operator+(Colour a, Colour b) { return {a.Red + b.Red, a.Green + b.Green, a.Blue + b.Blue}; }
constexpr Colour operator-(Colour a, Colour b) { return {a.Red - b.Red, a.Green - b.Green, a.Blue - b.Blue}; }
constexpr Colour operator*(Colour a, Colour b) { return {a.Red * b.Red, a.Green * b.Green, a.Blue * b.Blue}; }
constexpr Colour operator*(Colour a, float by) { return {a.Red * by, a.Green * by, a.Blue * by}; }
constexpr Colour operator/(Colour a, float by) { return {a.Red / by, a.Green / by, a.Blue / by}; }
inline Colour& Colour::operator+=(Colour other) { return *this = *this + other; }
inline Colour& Colour::operator*=(Colour other) { return *this = *this * other; }

// Takes 0xRRGGBB and drops bits above the lowest 24. Hex(0x4A90C8) splits into 74, 144 and 200,
// which become about 0.29, 0.56 and 0.78.
constexpr Colour Hex(unsigned rgb) {
    return Colour((rgb >> 16 & 255) / 255.0f, (rgb >> 8 & 255) / 255.0f, (rgb & 255) / 255.0f);
}

// A share of 0 gives `a` and 1 gives `b`; between 0.2 and 0.6, a share of 0.25 gives 0.3. Shares
// outside 0 to 1 run past the ends.
inline Colour Mix(Colour a, Colour b, float share) { return a + (b - a) * share; }

// The palette that figures, boards and portraits share with the interface.
namespace palette {
inline constexpr Colour Ink = Hex(0x14181F);
inline constexpr Colour Slate = Hex(0x232B36);
inline constexpr Colour Steel = Hex(0x3A4656);
inline constexpr Colour Mist = Hex(0x9FB0C0);
inline constexpr Colour Parchment = Hex(0xF2E6CF);
inline constexpr Colour Brass = Hex(0xD9A441);
inline constexpr Colour Ember = Hex(0xE0683C);
inline constexpr Colour Leaf = Hex(0x6FB04A);
inline constexpr Colour Azure = Hex(0x4A90C8);
inline constexpr Colour Violet = Hex(0x8E62C7);
inline constexpr Colour Rose = Hex(0xC8506A);

inline constexpr Colour Skin = Hex(0xD99A72);
inline constexpr Colour Leather = Hex(0x7A4E32);
inline constexpr Colour DarkLeather = Hex(0x4A3128);
inline constexpr Colour Iron = Hex(0x8C9AAA);
inline constexpr Colour Wood = Hex(0x8A5A38);
}  // namespace palette
