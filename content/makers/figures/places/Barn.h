#pragma once

#include "figures/places/Board.h"

// The barn on the green, its front towards -z: a clip "collapse", then a stage in flames and one of ashes.
BoardPart Barn();
