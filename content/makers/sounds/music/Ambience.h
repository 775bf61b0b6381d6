#pragma once

#include "sounds/kit/Audio.h"

#include <string>
#include <vector>

namespace sound {

// What is heard around a board when nobody fights: loops without a seam.
std::vector<std::string> Ambiences();
Stereo MakeAmbience(const std::string& name);

}  // namespace sound
