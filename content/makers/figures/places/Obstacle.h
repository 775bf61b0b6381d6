#pragma once

#include <functional>
#include <vector>

#include "../kit/Model.h"

// A thing on tiles. Its root stands on its first tile; the part "RotateObject" in the middle of its tiles turns.
struct Obstacle {
    Model Solid;
    int SizeX = 1, SizeY = 1;
    bool BlocksSight = false;
    bool Burns = false;
};

std::vector<std::function<Obstacle()>> AllObstacles();
