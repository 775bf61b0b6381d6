#pragma once

#include "figures/units/Figure.h"

// The painted scene behind a portrait, at 0 to 1 across and down.
Colour Backdrop(const Portrait& portrait, float across, float down);
