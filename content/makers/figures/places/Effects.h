#pragma once

#include "figures/kit/Model.h"

#include <functional>
#include <vector>

// Fires on a board, and missiles that fly from a figure to its target, along z.
std::vector<std::function<Model()>> MapObjects();
std::vector<std::function<Model()>> Missiles();
