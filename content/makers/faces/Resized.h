#pragma once
#include "common/Canvas.h"

// Every pixel counts by the part of it that lies in the new one, so that letters stay even in any size.
art::Canvas Resized(const art::Canvas& from, int width, int height);
