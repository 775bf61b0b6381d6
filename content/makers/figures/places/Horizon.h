#pragma once

#include "figures/kit/Model.h"

#include <functional>
#include <vector>

// What only stands on paintings, far away and seen from one side: it faces the viewer.
std::vector<std::function<Model()>> AllOnHorizon();
