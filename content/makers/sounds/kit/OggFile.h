#pragma once

#include "sounds/kit/Audio.h"

#include <string>

namespace sound {

// Ogg Vorbis; quality 0 to 1. Equal sounds give equal bytes.
std::string EncodeOgg(const std::vector<const Samples*>& channels, double quality);
// All channels of a file. Throws if it is damaged, no Ogg Vorbis file, or of another rate than ours. A file
// that was cut off gives a shorter sound.
std::vector<Samples> DecodeOgg(const std::string& bytes);

}  // namespace sound
