/*
 * Turns text into tile numbers and rejects what does not fit, so "3,4" gives a tile, but "3",
 * "3,4,5" and "3,1001" give none.
 */
#include "battle/scene/level/ReadTile.h"

#include "engine/core/Numbers.h"
#include "foundation/text/Util.h"

namespace {

constexpr int32_t Farthest = 1000;

}  // namespace

std::optional<int32_t> ReadTileNumber(std::string_view text) {
    const auto number = engine::ParseNumber<int32_t>(text);
    // Widened first, because the lowest int32_t has no positive counterpart.
    return number && std::abs(int64_t{*number}) <= Farthest ? number : std::nullopt;
}

std::optional<Coordinate> ReadTile(std::string_view text) {
    const auto parts = Util::Split(text, ',');
    if (parts.size() != 2) return {};
    const auto x = ReadTileNumber(parts[0]), y = ReadTileNumber(parts[1]);
    return x && y ? std::optional(Coordinate(*x, *y)) : std::nullopt;
}
