/*
 * Computes the coefficients of Filter and runs whole sounds through it in place, each call with a
 * fresh filter that starts from silence.
 */
#include "sounds/kit/Filter.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace sound {

void Filter::Tune(double hz, double sharpness) {
    // The limit keeps the angle below a quarter turn, where the tangent would run to infinity.
    const double g = std::tan(std::numbers::pi * std::clamp(hz, 5.0, Rate * 0.45) / Rate);
    _k = 1 / sharpness;
    _a1 = 1 / (1 + g * (g + _k));
    _a2 = g * _a1;
    _a3 = g * _a2;
}

void LowPass(Samples& samples, double hz, double sharpness) {
    Filter filter(hz, sharpness);
    for (float& x : samples) x = float(filter.Low(x));
}

void HighPass(Samples& samples, double hz, double sharpness) {
    Filter filter(hz, sharpness);
    for (float& x : samples) x = float(filter.High(x));
}

void BandPass(Samples& samples, double hz, double sharpness) {
    Filter filter(hz, sharpness);
    for (float& x : samples) x = float(filter.Band(x));
}

void Shape(Samples& samples, double hz, double sharpness, double decibels) {
    Filter filter(hz, sharpness);
    // Band has gain 1 at its middle, so 6 dB adds about one more x there.
    const double more = FromDecibels(decibels) - 1;
    for (float& x : samples) x = float(x + more * filter.Band(x));
}

}  // namespace sound
