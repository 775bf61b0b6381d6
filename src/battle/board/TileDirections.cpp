/*
 * Holds three parallel tables with one entry for each direction from 0 to 8, and looks them up
 * with a range check.
 */
#include "battle/board/TileDirections.h"

// The order makes entries d and 8 - d opposite: 0 is {-1, 1} and 8 is {1, -1}.
const std::array<Coordinate, 9> TileDirections::Adjacent{
    {{-1, 1}, {0, 1}, {1, 1}, {-1, 0}, {0, 0}, {1, 0}, {-1, -1}, {0, -1}, {1, -1}}};
// A straight step costs 10 and a diagonal one 15.
const std::array<int32_t, 9> TileDirections::Cost{15, 10, 15, 10, 0, 10, 15, 10, 15};
// The board's Y becomes the world's z.
const std::array<glm::vec3, 9> TileDirections::DirVector{{{-1, 0, 1},
                                                          {0, 0, 1},
                                                          {1, 0, 1},
                                                          {-1, 0, 0},
                                                          {0, 0, 0},
                                                          {1, 0, 0},
                                                          {-1, 0, -1},
                                                          {0, 0, -1},
                                                          {1, 0, -1}}};

Coordinate TileDirections::MoveDirection(const Coordinate& pos, int32_t direction) {
    // The range is tested before the cast, which would turn -1 into a huge index.
    return direction < 0 || direction > 8 ? pos : pos + Adjacent[static_cast<size_t>(direction)];
}

glm::vec3 TileDirections::GetDirectionVector(int32_t direction) {
    return direction < 0 || direction > 8 ? glm::vec3(0) : DirVector[static_cast<size_t>(direction)];
}
