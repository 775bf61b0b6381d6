#pragma once

#include "sounds/kit/Audio.h"

namespace sound {

struct Room {
    // Seconds until an echo has fallen by 60 dB.
    double Ring = 1.8;
    // What lies above falls three times as fast.
    double Bright = 4500;
    double Delay = 0.018;
    double Size = 1;
};

// The answer of a room alone, without the sound itself, until it has died away.
Stereo Reverberate(const Stereo& dry, const Room& room);

}  // namespace sound
