#pragma once
#include "battle/rules/Tile.h"

#include <array>
#include <cstdint>

// A set of tiles of one board, which has at most 64 columns and rows. Tiles outside of these are ignored.
class Tiles {
  public:
    static constexpr int Most = 64;

    bool Has(Tile tile) const {
        return tile.X >= 0 && tile.X < Most && tile.Y >= 0 && tile.Y < Most &&
               (_rows[std::size_t(tile.Y)] >> tile.X & 1) != 0;
    }
    void Add(Tile tile) {
        if (tile.X >= 0 && tile.X < Most && tile.Y >= 0 && tile.Y < Most)
            _rows[std::size_t(tile.Y)] |= std::uint64_t(1) << tile.X;
    }
    void Add(Tile corner, int width, int height) {
        for (int x = 0; x < width; ++x)
            for (int y = 0; y < height; ++y) Add({corner.X + x, corner.Y + y});
    }
    void Remove(Tile corner, int width, int height) {
        Tiles others;
        others.Add(corner, width, height);
        for (std::size_t row = 0; row < _rows.size(); ++row) _rows[row] &= ~others._rows[row];
    }

  private:
    std::array<std::uint64_t, Most> _rows{};
};
