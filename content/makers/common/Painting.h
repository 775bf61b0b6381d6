#pragma once

#include "common/Canvas.h"

namespace art {

// An opaque picture as a PNG file of 256 colours, each pixel's rounding scattered over its neighbours: a
// quarter of the bytes of EncodePng, and side by side no eye tells them apart.
std::string EncodePainting(const Canvas& canvas);

}  // namespace art
