#pragma once
#include "foundation/tiles/Coordinate.h"

#include <optional>
#include <string_view>

// Read one whole number, or two as in "3,4", from a battle's record. They return none for any other text, and
// for numbers that no board has.
std::optional<int32_t> ReadTileNumber(std::string_view text);
std::optional<Coordinate> ReadTile(std::string_view text);
