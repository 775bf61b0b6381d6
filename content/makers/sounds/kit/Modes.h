#pragma once

#include "sounds/kit/Audio.h"

namespace sound {

// One way in which a struck body rings.
struct Mode {
    double Hz = 0;
    double Gain = 1;
    // Seconds until it has fallen by 60 dB.
    double Ring = 1;
};

// The sum of all modes, struck at once. `bend` raises the pitch at the stroke by this share of it, as on
// a drum; below 0 it lowers the pitch. After `bendTime` seconds, a third of the bend is left.
Samples Ring(const std::vector<Mode>& modes, double bend = 0, double bendTime = 0.03);

}  // namespace sound
