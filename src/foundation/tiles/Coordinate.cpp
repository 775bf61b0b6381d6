/*
 * Does the arithmetic of board cells: reading and writing them as text, stepping, listing
 * footprints and tracing lines. Equality and hashing use X and Y alone, so the range that the
 * sorted footprint stores in its cells doesn't change their identity. The two line walks use
 * integers only and stop early: Line asks a checker which cells block, while Line2 hands cells to
 * a callback that may end the walk.
 */
#include "foundation/tiles/Coordinate.h"

#include "engine/core/Log.h"
#include "engine/data/Pattern.h"
#include "foundation/text/Util.h"

#include <algorithm>
#include <cstdlib>

Coordinate::Coordinate(int32_t x, int32_t y, const Coordinate& rangeFrom) : X(x), Y(y) {
    RangeSqr = (*this - rangeFrom).sqrMagnitude();
}

Coordinate::Coordinate(std::string_view text) {
    const auto parts = Util::Split(text, ',');
    // Parts after the second are ignored.
    if (parts.size() < 2 || parts[0].empty() || parts[1].empty())
        engine::Fail("\"" + std::string(text) + "\" is no tile");
    X = Util::ToInt(parts[0]);
    Y = Util::ToInt(parts[1]);
}

std::string Coordinate::ToString() const { return std::to_string(X) + "," + std::to_string(Y); }

bool Coordinate::IsAdjacent(const Coordinate& pos) const {
    return std::abs(X - pos.X) <= 1 && std::abs(Y - pos.Y) <= 1;
}

bool Coordinate::IsAdjacent(const std::vector<Coordinate>& list) const {
    return std::any_of(list.begin(), list.end(), [this](const Coordinate& c) { return IsAdjacent(c); });
}

bool Coordinate::IsNearby(const Coordinate& pos) const {
    return std::abs(X - pos.X) <= 2 && std::abs(Y - pos.Y) <= 2;
}

Coordinate Coordinate::AddMoves(const std::vector<int32_t>& directions) const {
    // Starts from X and Y only, so the result doesn't carry over RangeSqr. Directions 1 and 5
    // together lead from 0,0 to 1,1.
    Coordinate moved(X, Y);
    for (const int32_t direction : directions) {
        engine::Check(direction >= 0 && direction < static_cast<int32_t>(Coordinates::Directions.size()),
                      "There is no such direction");
        moved = moved + Coordinates::Directions[static_cast<size_t>(direction)];
    }
    return moved;
}

int32_t Coordinate::GetHashCode() const {
    // Unsigned arithmetic wraps around for negative or large values, where signed overflow would
    // be undefined. Different cells may collide, such as 0,47 and 1,0.
    return static_cast<int32_t>(static_cast<uint32_t>(X) * 47u + static_cast<uint32_t>(Y) + 594221u);
}

bool Coordinate::IsCoordinate(std::string_view text) {
    // No minus sign or blank is accepted, so "3,-1" doesn't match.
    static const engine::Pattern form("^\\d+,\\d+$");
    return form.IsIn(text);
}

namespace Coordinates {

// The order is a contract with AddMoves: an offset has the index 3 * (1 - Y) + X + 1, and 8 minus
// an index gives the opposite direction.
const std::vector<Coordinate> Directions{{-1, 1}, {0, 1},   {1, 1},  {-1, 0}, {0, 0},
                                         {1, 0},  {-1, -1}, {0, -1}, {1, -1}};

std::vector<Coordinate> GetCoords(const Coordinate& target, const Coordinate& targetSize) {
    std::vector<Coordinate> cells;
    // Goes through Y within X; a size of zero or less on either axis gives an empty list.
    for (int32_t i = 0; i < targetSize.X; ++i)
        for (int32_t j = 0; j < targetSize.Y; ++j) cells.push_back(target + Coordinate(i, j));
    return cells;
}

std::vector<Coordinate> GetCoordsRangeSorted(const Coordinate& origin, const Coordinate& target,
                                             const Coordinate& targetSize) {
    std::vector<Coordinate> cells;
    for (const Coordinate& cell : GetCoords(target, targetSize)) cells.emplace_back(cell.X, cell.Y, origin);
    // A stable sort keeps cells at equal distance in the order of GetCoords, so the result is the
    // same each time.
    std::stable_sort(cells.begin(), cells.end(),
                     [](const Coordinate& a, const Coordinate& b) { return a.RangeSqr < b.RangeSqr; });
    return cells;
}

bool Line(const Coordinate& start, const Coordinate& end, LineOfFireChecker& checker, int32_t blockIgnore,
          const Coordinate*) {
    const int32_t sx = end.X > start.X ? 1 : -1, sy = end.Y > start.Y ? 1 : -1;
    const int32_t dx = std::abs(end.X - start.X), dy = std::abs(end.Y - start.Y);
    // The sign of `err` tells which cell border the line crosses next: above 0 one along X, below
    // 0 one along Y. From 0,0 to 2,1 it runs 1, -1, 3, 1, and the cells are 0,0, 1,0, 1,1 and 2,1.
    int32_t err = dx - dy;
    Coordinate cell(start.X, start.Y);
    for (int32_t n = dx + dy + 1; n > 0; --n) {
        // The allowance shrinks only at blocked cells: with `blockIgnore` 1 the first one passes
        // and the second ends the walk.
        if (checker.IsBlocked(cell, cell == start, cell == end) && blockIgnore-- < 1) return false;
        if (err > 0) {
            cell.X += sx;
            err -= 2 * dy;
        } else if (err < 0) {
            cell.Y += sy;
            err += 2 * dx;
        } else {
            // The line passes through a corner, and so through one cell less.
            cell.X += sx;
            cell.Y += sy;
            err += 2 * dx - 2 * dy;
            --n;
        }
    }
    return true;
}

bool Line2(const Coordinate& start, const Coordinate& end, const PlotFunction& plot) {
    int32_t x0 = start.X, y0 = start.Y, x1 = end.X, y1 = end.Y;
    // Steep lines swap their axes, so the loop can always advance along the longer one; the cell
    // is swapped back for `plot`.
    const bool steep = std::abs(x1 - x0) < std::abs(y1 - y0);
    if (steep) {
        Swap(x0, y0);
        Swap(x1, y1);
    }
    // The loop counts upwards, so `plot` may get the cells from end to start, though its `start`
    // and `end` arguments stay as given.
    if (x1 < x0) {
        Swap(x0, x1);
        Swap(y0, y1);
    }
    // Starting at half the length puts the side step near the middle: from 0,0 to 3,1 the cells
    // are 0,0, 1,0, 2,1 and 3,1.
    int32_t err = (x1 - x0) / 2, y = y0;
    for (int32_t x = x0; x <= x1; ++x) {
        if (!plot(steep ? Coordinate(y, x) : Coordinate(x, y), start, end, nullptr)) return false;
        err -= std::abs(y1 - y0);
        if (err >= 0) continue;
        y += y0 < y1 ? 1 : -1;
        err += x1 - x0;
    }
    return true;
}

}  // namespace Coordinates
