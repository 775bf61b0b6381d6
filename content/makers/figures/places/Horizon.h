#pragma once

#include "figures/kit/Model.h"

#include <functional>
#include <vector>

// Models that only appear far away on paintings. They are made for one side, which faces the viewer.
std::vector<std::function<Model()>> AllOnHorizon();
