/*
 * Adds up decaying sines, one for each mode, into a sound as long as the longest mode needs.
 */
#include "sounds/kit/Modes.h"

#include <algorithm>
#include <cmath>
#include <complex>
#include <numbers>

namespace sound {

Samples Ring(const std::vector<Mode>& modes, double bend, double bendTime) {
    Samples sum;
    for (const Mode& mode : modes) {
        // Modes this close to half the sample rate are left out.
        if (mode.Hz > Rate * 0.45) continue;
        // By 1.2 times Ring a mode has fallen by 72 dB, so the cut is hardly heard.
        const size_t size = SamplesIn(mode.Ring * 1.2);
        if (sum.size() < size) sum.resize(size);
        const double fall = std::pow(10, -3 / (mode.Ring * Rate));
        const double step = 2 * std::numbers::pi * mode.Hz / Rate;
        if (bend == 0) {
            // Without a bend, one complex product per sample both turns and damps the wave, which
            // spares a sine.
            const std::complex<double> turn = std::polar(fall, step);
            std::complex<double> wave(mode.Gain, 0);
            for (size_t i = 0; i < size; ++i, wave *= turn) sum[i] += float(wave.imag());
            continue;
        }
        const double settle = std::exp(-1 / (bendTime * Rate));
        double phase = 0, gain = mode.Gain, above = bend;
        for (size_t i = 0; i < size; ++i) {
            sum[i] += float(gain * std::sin(phase));
            phase += step * (1 + above);
            above *= settle;
            gain *= fall;
        }
    }
    return sum;
}

}  // namespace sound
