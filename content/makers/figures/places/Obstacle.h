#pragma once

#include "figures/kit/Model.h"

#include <functional>
#include <vector>

// An obstacle on the tiles of a board. Its root stands on the tile with the least x and y. The client turns
// the part "RotateObject", which stands in the middle of the obstacle's tiles.
struct Obstacle {
    Model Solid;
    int SizeX = 1, SizeY = 1;
    bool BlocksSight = false, Breaks = false;
    std::vector<Model> Looks{};  // other shapes, so that neighbours differ

    bool IsSeen() const;  // false for an obstacle without a shape
};

std::vector<std::function<Obstacle()>> AllObstacles();
