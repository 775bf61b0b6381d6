#pragma once

#include "sounds/kit/Audio.h"

#include <vector>

namespace sound {

// A frequency at which the body of an instrument or a mouth resonates.
struct Formant {
    double Hz = 500;
    double Width = 200;
    double Gain = 1;
};

// Which overtones a held note has, from soft to loud playing.
struct Timbre {
    // Overtones fall by this power of their number.
    double SoftFall = 2;
    double LoudFall = 1;
    // Strength of the even overtones against the odd ones; a closed pipe has few even ones.
    double Even = 1;
    // Gain of the frequencies outside all formants.
    double Open = 0.3;
    std::vector<Formant> Formants{};
};

constexpr int WaveSize = 2048;

// One period of the wave in WaveSize + 1 samples. Played at `hz`, it has no overtone above 13,000 Hz.
Samples DrawWave(const Timbre& timbre, double hz, double loud);

}  // namespace sound
