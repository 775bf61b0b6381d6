#pragma once

#include "sounds/kit/Audio.h"

namespace sound {

// Perceived loudness by ITU-R BS.1770: in LUFS, over the whole piece without its silent parts.
double Loudness(const Stereo& sound);
// The loudest 0.4 s: short sounds are compared by it. One channel counts as two.
double LoudestMoment(const Samples& sound);
// The median over all stretches of 0.4 s.
double MedianMoment(const Stereo& sound);
// The highest peak, also between the samples; 1 is full scale.
double TruePeak(const Samples& sound);

}  // namespace sound
