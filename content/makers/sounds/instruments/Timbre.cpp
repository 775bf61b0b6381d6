/*
 * Builds one period of a wave by adding up overtones as sines. Answer gives the gain of the
 * formants at the frequency of an overtone; DrawWave weighs this with the fall for the loudness.
 */
#include "sounds/instruments/Timbre.h"

#include <algorithm>
#include <cmath>
#include <complex>
#include <numbers>

namespace sound {

namespace {

// At its own Hz a formant adds its full Gain, one Width away half of it.
double Answer(const Timbre& timbre, double hz) {
    double gain = timbre.Open;
    for (const Formant& formant : timbre.Formants) {
        const double away = (hz - formant.Hz) / formant.Width;
        gain += formant.Gain / (1 + away * away);
    }
    return gain;
}

}  // namespace

Samples DrawWave(const Timbre& timbre, double hz, double loud) {
    Samples wave(WaveSize + 1);
    // At 440 Hz this gives 29 overtones; the limits keep at least the fundamental and at most 90.
    const int count = std::clamp(int(13000 / hz), 1, 90);
    const double fall = timbre.SoftFall + (timbre.LoudFall - timbre.SoftFall) * loud;
    double power = 0;
    for (int n = 1; n <= count; ++n) {
        double gain = std::pow(n, -fall) * Answer(timbre, hz * n);
        if (n % 2 == 0) gain *= timbre.Even;
        power += gain * gain;
        // Phases that differ keep the peaks of the wave low; it sounds the same.
        std::complex<double> point = std::polar(gain, 2.4 * n * n);
        const std::complex<double> turn = std::polar(1.0, 2 * std::numbers::pi * n / WaveSize);
        for (int i = 0; i <= WaveSize; ++i, point *= turn) wave[size_t(i)] += float(point.imag());
    }
    // Brings waves of any timbre to the same power, an RMS of about 0.71.
    const float level = float(1 / std::sqrt(power));
    for (float& x : wave) x *= level;
    return wave;
}

}  // namespace sound
