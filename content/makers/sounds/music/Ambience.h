#pragma once

#include "sounds/kit/Audio.h"

#include <string>
#include <vector>

namespace sound {

// Background sounds of the boards: loops without an audible seam.
std::vector<std::string> Ambiences();
Stereo MakeAmbience(const std::string& name);

}  // namespace sound
