/*
 * Turns the text of authored files into colours through a table of names and, failing that,
 * hexadecimal digits. LoadPalette fills the table that Parse searches, so a palette entry can use
 * a name defined above it, and a repeated name takes the newer colour.
 */
#include "engine/core/Color.h"

#include "engine/authored/Node.h"
#include "engine/core/Log.h"
#include "engine/core/Numbers.h"

#include <algorithm>
#include <map>
#include <string>

namespace engine {
namespace {

std::map<std::string, Color, std::less<>>& Names() {
    static std::map<std::string, Color, std::less<>> names{
        {"white", Color::White()}, {"black", Color::Black()}, {"clear", Color::Clear()}};
    return names;
}

}  // namespace

void Color::Name(std::string_view name, Color color) { Names().insert_or_assign(std::string(name), color); }

void Color::LoadPalette() {
    Guard("the palette", [] {
        for (const Node& node : ReadNode("styles/palette.xml").Children) {
            const std::string *name = node.Attribute("name"), *value = node.Attribute("value");
            const auto color = value ? Parse(*value) : std::nullopt;
            // Ends the loading at the first bad entry; the colours named before it stay.
            if (!name || !color) throw AuthoredError(node, "a colour needs a name and a value");
            Name(*name, *color);
        }
    });
}

std::optional<Color> Color::Parse(std::string_view text) {
    // Names come first: a palette colour called "fff" would win over the digits.
    if (const auto named = Names().find(text); named != Names().end()) return named->second;
    if (text.starts_with('#')) text.remove_prefix(1);
    if (text.size() != 3 && text.size() != 6 && text.size() != 8) return {};
    std::string digits;
    // Doubles each digit of the short form: "#f80" becomes "ff8800", then "ff8800ff" with full
    // alpha, which gives 1, 0.533, 0 and 1.
    for (const char c : text) digits.append(text.size() == 3 ? 2 : 1, c);
    if (digits.size() == 6) digits += "ff";
    const auto value = ParseNumber<uint32_t>(digits, 16);
    if (!value) return {};
    const auto part = [value](int shift) { return static_cast<float>(*value >> shift & 255u) / 255.f; };
    return Color{part(24), part(16), part(8), part(0)};
}

Color Lerp(Color a, Color b, float t) {
    t = std::clamp(t, 0.f, 1.f);
    return {a.R + (b.R - a.R) * t, a.G + (b.G - a.G) * t, a.B + (b.B - a.B) * t, a.A + (b.A - a.A) * t};
}

}  // namespace engine
