#pragma once
#include "foundation/tiles/Coordinate.h"

#include <array>
#include <cstdint>
#include <glm/vec3.hpp>

// The nine directions of the board, row by row from the top left: steps, facings and the view of a player are
// numbers of this table. 4 is none; the opposite of d is 8 - d.
struct TileDirections {
    static constexpr int32_t None = 4;
    static const std::array<Coordinate, 9> Adjacent;
    static const std::array<int32_t, 9> Cost;         // of a step; a point of movement is worth 10
    static const std::array<glm::vec3, 9> DirVector;  // directions in the world, not normalised

    // For a number that is no direction these return the same tile, and a vector of zero.
    static Coordinate MoveDirection(const Coordinate& pos, int32_t direction);
    static glm::vec3 GetDirectionVector(int32_t direction);
};
