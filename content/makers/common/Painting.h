#pragma once

#include "common/Canvas.h"

namespace art {

// An opaque picture as a PNG file of 256 colours, with each pixel's rounding error spread over its
// neighbours. It takes a quarter of the bytes of EncodePng and looks the same.
std::string EncodePainting(const Canvas& canvas);

}  // namespace art
