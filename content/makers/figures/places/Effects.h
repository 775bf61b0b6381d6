#pragma once

#include "figures/kit/Model.h"

#include <functional>
#include <vector>

// Flames and zones on a board, and what flies from a figure to its foe. What flies looks along z.
std::vector<std::function<Model()>> MapObjects();
std::vector<std::function<Model()>> Missiles();
