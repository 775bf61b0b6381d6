#pragma once

#include "sounds/kit/Audio.h"

namespace sound {

// What the ear takes for loud, after ITU-R BS.1770: in LUFS, over the whole piece, silence left out.
double Loudness(const Stereo& sound);
// The loudest 0.4 s: short sounds are compared by it. One channel counts as two.
double LoudestMoment(const Samples& sound);
// The middle of all its 0.4 s: half of them are louder.
double MedianMoment(const Stereo& sound);
// The highest point between the samples too, as a factor.
double TruePeak(const Samples& sound);

}  // namespace sound
