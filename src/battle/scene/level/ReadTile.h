#pragma once
#include "foundation/tiles/Coordinate.h"

#include <optional>
#include <string_view>

// A whole number, or two of them as in "3,4", as records of a battle hold them. None for anything else, and
// for numbers that no board has.
std::optional<int32_t> ReadTileNumber(std::string_view text);
std::optional<Coordinate> ReadTile(std::string_view text);
