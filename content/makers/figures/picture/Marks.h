#pragma once

#include "common/Canvas.h"

// Pictures that lie flat on the ground: a round black shadow, and the frame of a zone, which is white since
// the client tints it.
art::Canvas Shadow();
art::Canvas Zone();
