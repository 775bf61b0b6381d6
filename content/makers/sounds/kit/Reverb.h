#pragma once

#include "sounds/kit/Audio.h"

namespace sound {

struct Room {
    // Seconds until an echo has fallen by 60 dB.
    double Ring = 1.8;
    // Above this frequency in Hz, echoes die away three times as fast.
    double Bright = 4500;
    double Delay = 0.018;
    double Size = 1;
};

// The echoes of a room without the sound itself, until they have died away.
Stereo Reverberate(const Stereo& dry, const Room& room);

}  // namespace sound
