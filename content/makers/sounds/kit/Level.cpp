#include "sounds/kit/Level.h"

#include "sounds/kit/Loudness.h"

#include <algorithm>
#include <cmath>

namespace sound {

namespace {

constexpr double Ceiling = -1.0;

double Loudest(const Stereo& sound, size_t i) {
    return std::max(std::abs(double(sound.Left[i])), std::abs(double(sound.Right[i])));
}

void Apply(Stereo& sound, size_t i, double gain) {
    sound.Left[i] = float(sound.Left[i] * gain);
    sound.Right[i] = float(sound.Right[i] * gain);
}

}  // namespace

void Compress(Stereo& sound, const Squeeze& squeeze, bool loop) {
    const double rise = 1 - std::exp(-1 / (squeeze.Attack * Rate));
    const double fall = 1 - std::exp(-1 / (squeeze.Release * Rate));
    const size_t size = sound.Size();
    double level = 0;
    // A looped sound is read twice: the first time only finds the level with which the second time starts.
    for (size_t n = loop ? 0 : size; n < size * 2; ++n) {
        const size_t i = n % size;
        const double power =
            (double(sound.Left[i]) * sound.Left[i] + double(sound.Right[i]) * sound.Right[i]) / 2;
        level += (power > level ? rise : fall) * (power - level);
        if (n < size) continue;
        const double above = 10 * std::log10(std::max(level, 1e-12)) - squeeze.Threshold;
        if (above > 0) Apply(sound, i, FromDecibels(-above * (1 - 1 / squeeze.Ratio)));
    }
}

void Limit(Stereo& sound, double ceiling, bool loop) {
    const size_t size = sound.Size(), ahead = SamplesIn(0.004);
    if (!size) return;
    const auto wanted = [&](size_t i) { return std::min(1.0, ceiling / std::max(Loudest(sound, i), 1e-9)); };
    // Each sample above the ceiling lowers the gain of all samples up to 4 ms before and after it. Below,
    // each sample gets the average gain of these 8 ms: so the gain changes smoothly, and lowers each peak
    // enough.
    Samples lowest(size, 1.0f);
    for (size_t i = 0; i < size; ++i) {
        const double gain = wanted(i);
        if (gain >= 1) continue;
        for (size_t n = 0; n <= 2 * ahead; ++n) {
            const long place = long(i + n) - long(ahead);
            if (!loop && (place < 0 || place >= long(size))) continue;
            float& slot = lowest[size_t((place + long(size)) % long(size))];
            slot = std::min(slot, float(gain));
        }
    }
    const auto near = [&](long place) {
        if (loop) return double(lowest[size_t((place + long(size)) % long(size))]);
        return double(lowest[size_t(std::clamp(place, 0l, long(size) - 1))]);
    };
    double sum = 0;
    const long half = long(ahead);
    for (long n = -half; n <= half; ++n) sum += near(n);
    for (size_t i = 0; i < size; ++i) {
        Apply(sound, i, std::min(1.0, sum / double(2 * half + 1)));
        sum += near(long(i) + half + 1) - near(long(i) - half);
    }
}

void Master(Stereo& sound, double loudness, bool loop) {
    for (int round = 0; round < 4; ++round) {
        sound.Scale(FromDecibels(loudness - Loudness(sound)));
        // Encoding can raise peaks a little, so they stay 1 dB below the ceiling.
        Limit(sound, FromDecibels(Ceiling - 1.0), loop);
    }
}

void Master(Samples& sound, double loudness) {
    Stereo both{sound, {}};
    both.Right.resize(sound.size());
    for (int round = 0; round < 4; ++round) {
        const double gain = FromDecibels(loudness - LoudestMoment(both.Left));
        for (float& x : both.Left) x = float(x * gain);
        Limit(both, FromDecibels(Ceiling - 1.0), false);
    }
    sound = std::move(both.Left);
}

}  // namespace sound
