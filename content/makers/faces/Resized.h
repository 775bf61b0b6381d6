#pragma once
#include "common/Canvas.h"

// Each old pixel counts by the part of it that lies in the new one, so that letters look even in any size.
art::Canvas Resized(const art::Canvas& from, int width, int height);
