#pragma once

#include "sounds/kit/Audio.h"

namespace sound {

struct Squeeze {
    double Threshold = -20;
    double Ratio = 1.6;
    double Attack = 0.03;
    double Release = 0.25;
};

// Makes loud parts softer. A loop is treated as a ring, so that its end fits its start.
void Compress(Stereo& sound, const Squeeze& squeeze, bool loop);
// Lowers only peaks above the ceiling (a factor), beginning a moment before them.
void Limit(Stereo& sound, double ceiling, bool loop);

// Brings a piece to this loudness in LUFS, with no peak above -1 dB after encoding.
void Master(Stereo& sound, double loudness, bool loop);
// The same for a short sound of one channel, by its loudest moment.
void Master(Samples& sound, double loudness);

}  // namespace sound
