#pragma once
#include <compare>
#include <string>

struct Tile {
    int X = 0;
    int Y = 0;
    auto operator<=>(const Tile&) const = default;
};

// "x,y", as clients and levels write it. Anything else reads as a tile outside of every board.
Tile ReadTile(const std::string& text);
std::string Text(Tile tile);

// The ways of a step are numbered from 0 to 8, row by row from the top left; 4 is no step, and 8 - way leads
// back.
constexpr int NoWay = 4;
constexpr Tile Next(Tile tile, int way) { return {tile.X + way % 3 - 1, tile.Y + 1 - way / 3}; }
int WayTo(Tile from, Tile to);  // the way that comes nearest
constexpr int CostOf(int way) { return way == NoWay ? 0 : way % 2 == 1 ? 10 : 15; }
