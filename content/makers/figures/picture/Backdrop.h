#pragma once

#include "figures/units/Figure.h"

// The colour of the scene behind a portrait at one place, 0 to 1 across and down.
Colour Backdrop(const Portrait& portrait, float across, float down);
