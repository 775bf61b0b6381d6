#pragma once

#include "sounds/kit/Audio.h"

#include <string>

namespace sound {

// Ogg Vorbis; quality 0 to 1. Equal sounds give equal bytes.
std::string EncodeOgg(const std::vector<const Samples*>& channels, double quality);
// All channels of a file. Throws if it is no whole Ogg Vorbis file of our rate.
std::vector<Samples> DecodeOgg(const std::string& bytes);

}  // namespace sound
