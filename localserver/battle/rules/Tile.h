#pragma once
#include <compare>
#include <string>

struct Tile {
    int X = 0;
    int Y = 0;
    auto operator<=>(const Tile&) const = default;
};

// Reads "x,y", the form of clients and levels. Any other text gives a tile outside of all boards.
Tile ReadTile(const std::string& text);
std::string Text(Tile tile);

// The directions of a step are numbered from 0 to 8, row by row from the top left. 4 is no step; 8 - way is
// the opposite direction.
constexpr int NoWay = 4;
constexpr Tile Next(Tile tile, int way) { return {tile.X + way % 3 - 1, tile.Y + 1 - way / 3}; }
int WayTo(Tile from, Tile to);  // one of the eight directions; NoWay between equal tiles
constexpr int CostOf(int way) { return way == NoWay ? 0 : way % 2 == 1 ? 10 : 15; }
