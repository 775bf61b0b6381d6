#pragma once

#include "figures/kit/Model.h"

#include <functional>
#include <vector>

// An obstacle on the tiles of a board. Its root stands on its first tile; the part "RotateObject" in the
// middle of its tiles turns.
struct Obstacle {
    Model Solid;
    int SizeX = 1, SizeY = 1;
    bool BlocksSight = false, Breaks = false;
    std::vector<Model> Looks{};  // other shapes, so that neighbours differ

    bool IsSeen() const;  // false for an obstacle without a shape
};

std::vector<std::function<Obstacle()>> AllObstacles();
