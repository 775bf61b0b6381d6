/*
 * Turns tiles into text and back, and finds the direction from one tile towards another in the
 * numbering that Next takes.
 */
#include "battle/rules/Tile.h"

#include <charconv>
#include <cstdlib>

Tile ReadTile(const std::string& text) {
    constexpr Tile Nowhere{-1000, -1000};
    const char* const last = text.data() + text.size();
    Tile tile;
    const auto x = std::from_chars(text.data(), last, tile.X);
    if (x.ec != std::errc() || x.ptr == last || *x.ptr != ',') return Nowhere;
    const auto y = std::from_chars(x.ptr + 1, last, tile.Y);
    return y.ec == std::errc() && y.ptr == last ? tile : Nowhere;
}

std::string Text(Tile tile) { return std::to_string(tile.X) + "," + std::to_string(tile.Y); }

int WayTo(Tile from, Tile to) {
    const int x = to.X - from.X, y = to.Y - from.Y;
    // A slope below 1/2 counts as straight, any other as diagonal.
    const auto step = [](int difference, int other) {
        return 2 * std::abs(difference) < std::abs(other) ? 0 : (difference > 0) - (difference < 0);
    };
    // From 0,0 to 3,1 the row part is 0, since 2 * 1 < 3, and the column part is 1: (1 - 0) * 3 +
    // 1 + 1 = 5, a step to the right.
    return (1 - step(y, x)) * 3 + step(x, y) + 1;
}
