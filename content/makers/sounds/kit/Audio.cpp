/*
 * Mixes, pans and scales sounds held as vectors of floats; both forms of Stereo::Add go through
 * Mix for each side.
 */
#include "sounds/kit/Audio.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace sound {

void Mix(Samples& into, const Samples& from, double seconds, double gain) {
    // A negative start counts as 0.
    const size_t start = SamplesIn(seconds);
    // Only ever grows, so a short sound never cuts off what is already there.
    if (into.size() < start + from.size()) into.resize(start + from.size());
    for (size_t i = 0; i < from.size(); ++i) into[start + i] += float(from[i] * gain);
}

void Stereo::Resize(size_t size) {
    Left.resize(size);
    Right.resize(size);
}

void Stereo::Add(const Samples& from, double seconds, double gain, double pan) {
    // The middle gives 45 degrees, so both sides get 0.71.
    const double angle = (std::clamp(pan, -1.0, 1.0) + 1) * std::numbers::pi / 4;
    Mix(Left, from, seconds, gain * std::cos(angle));
    Mix(Right, from, seconds, gain * std::sin(angle));
}

void Stereo::Add(const Stereo& from, double gain) {
    Mix(Left, from.Left, 0, gain);
    Mix(Right, from.Right, 0, gain);
}

void Stereo::Scale(double gain) {
    for (float& x : Left) x = float(x * gain);
    for (float& x : Right) x = float(x * gain);
}

double FromDecibels(double decibels) { return std::pow(10, decibels / 20); }
// The floor turns silence into -180 dB instead of minus infinity.
double ToDecibels(double factor) { return 20 * std::log10(std::max(factor, 1e-9)); }

}  // namespace sound
