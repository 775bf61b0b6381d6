#pragma once

#include "figures/places/Board.h"

#include <vector>

// Running water that follows a line over the land.
struct Stream {
    std::vector<glm::vec2> Way;
    float Half = 1.7f;  // from the middle to a bank

    float Away(float x, float z) const;  // distance of a place from the middle of the stream
    Shape Surface(float height) const;   // light in the middle, with foam along the banks
};

// Still water between two corners, its facets a little bent.
Shape Water(glm::vec2 low, glm::vec2 high, float height, float step, unsigned seed);
// Streaks of foam that drift along x over still water, but not within `free` of the origin.
BoardPart Drift(glm::vec2 low, glm::vec2 high, glm::vec2 free, float height, float speed);
