#pragma once

#include <functional>
#include <vector>

#include "../kit/Model.h"

// Flames and zones on a board, and what flies from a figure to its foe. What flies looks along z.
std::vector<std::function<Model()>> MapObjects();
std::vector<std::function<Model()>> Missiles();
