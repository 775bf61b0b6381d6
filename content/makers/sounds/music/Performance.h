#pragma once

#include "sounds/kit/Audio.h"
#include "sounds/music/Score.h"

namespace sound {

// Plays a score with small inaccuracies of timing, in a room. A loop's end rings on into its start.
Stereo Perform(const Score& score);

}  // namespace sound
