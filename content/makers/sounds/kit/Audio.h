#pragma once

#include <cmath>
#include <cstddef>
#include <vector>

namespace sound {

constexpr int Rate = 44100;
using Samples = std::vector<float>;

inline size_t SamplesIn(double seconds) { return seconds > 0 ? size_t(std::lround(seconds * Rate)) : 0; }

// Adds a sound of one channel to another, from `seconds` on. `into` grows if it is too short.
void Mix(Samples& into, const Samples& from, double seconds = 0, double gain = 1);

struct Stereo {
    Samples Left{};
    Samples Right{};

    size_t Size() const { return Left.size(); }
    void Resize(size_t size);
    // `pan`: -1 is left, 1 is right; the power is the same everywhere.
    void Add(const Samples& from, double seconds, double gain, double pan);
    void Add(const Stereo& from, double gain);
    void Scale(double gain);
};

double FromDecibels(double decibels);
double ToDecibels(double factor);

}  // namespace sound
