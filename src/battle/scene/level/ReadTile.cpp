#include "battle/scene/level/ReadTile.h"

#include "foundation/text/Util.h"

#include <charconv>

namespace {

constexpr int32_t Farthest = 1000;

}  // namespace

std::optional<int32_t> ReadTileNumber(std::string_view text) {
    int32_t number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) return {};
    return number >= -Farthest && number <= Farthest ? std::optional(number) : std::nullopt;
}

std::optional<Coordinate> ReadTile(std::string_view text) {
    const auto parts = Util::Split(text, ',');
    if (parts.size() != 2) return {};
    const auto x = ReadTileNumber(parts[0]), y = ReadTileNumber(parts[1]);
    return x && y ? std::optional(Coordinate(*x, *y)) : std::nullopt;
}
