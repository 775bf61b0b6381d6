#pragma once

#include "figures/kit/Light.h"
#include "figures/kit/Model.h"

// The land of the campaign with all that stands on it, and how it is lit.
Model MakeWorldMap();
BakedLight WorldMapLight();
