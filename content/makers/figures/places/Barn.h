#pragma once

#include "figures/places/Board.h"

// The barn on the green, its front towards -z. It has a clip "collapse", a stage in flames and a burnt one.
BoardPart Barn();
