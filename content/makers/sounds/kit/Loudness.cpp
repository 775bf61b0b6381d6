/*
 * Measures how loud a sound seems and how high its peaks reach. Powers sends a channel through two
 * weighting filters and gathers its power in tenths of a second. The loudness functions join four
 * neighbouring tenths into overlapping windows of 0.4 s and turn the result into LUFS. TruePeak
 * instead reads the raw samples and returns a plain factor.
 */
#include "sounds/kit/Loudness.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace sound {

namespace {

struct Biquad {
    double B0 = 1, B1 = 0, B2 = 0, A1 = 0, A2 = 0;
    // What earlier samples left behind; a filter must therefore stay with one channel.
    double Z1 = 0, Z2 = 0;
    double operator()(double x) {
        const double y = B0 * x + Z1;
        Z1 = B1 * x - A1 * y + Z2;
        Z2 = B2 * x - A2 * y;
        return y;
    }
};

// The effect of the listener's head: frequencies above 1.7 kHz count 4 dB more.
Biquad Head() {
    const double k = std::tan(std::numbers::pi * 1681.974450955533 / Rate), q = 0.7071752369554196;
    const double high = std::pow(10, 3.999843853973347 / 20), band = std::pow(high, 0.4996667741545416);
    const double a0 = 1 + k / q + k * k;
    return {(high + band * k / q + k * k) / a0, 2 * (k * k - high) / a0, (high - band * k / q + k * k) / a0,
            2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0};
}

// Very low frequencies hardly count.
Biquad Ear() {
    const double k = std::tan(std::numbers::pi * 38.13547087602444 / Rate), q = 0.5003270373238773;
    const double a0 = 1 + k / q + k * k;
    return {1, -2, 1, 2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0};
}

constexpr size_t Step = Rate / 10;

// Power of each tenth of a second.
std::vector<double> Powers(const Samples& samples) {
    // The block count is rounded up. A last block that is not full is still divided by the whole
    // Step, so it counts as if silence followed.
    Biquad head = Head(), ear = Ear();
    std::vector<double> powers((samples.size() + Step - 1) / Step);
    for (size_t i = 0; i < samples.size(); ++i) {
        const double x = ear(head(samples[i]));
        powers[i / Step] += x * x / Step;
    }
    return powers;
}

// The floor makes silence about -120.7 LUFS, a finite number.
double ToLufs(double power) { return -0.691 + 10 * std::log10(std::max(power, 1e-12)); }

double Mean(const std::vector<double>& blocks, double above) {
    double sum = 0;
    size_t count = 0;
    for (const double block : blocks)
        if (ToLufs(block) > above) sum += block, ++count;
    return count ? sum / double(count) : 0;
}

// Power of 0.4 s from each tenth of a second on.
std::vector<double> Moments(const Stereo& sound) {
    const std::vector<double> left = Powers(sound.Left), right = Powers(sound.Right);
    std::vector<double> blocks;
    for (size_t i = 0; i + 4 <= left.size(); ++i) {
        double power = 0;
        // The mean of the four tenths, with both channels added together.
        for (size_t n = i; n < i + 4; ++n) power += (left[n] + right[n]) / 4;
        blocks.push_back(power);
    }
    return blocks;
}

}  // namespace

double Loudness(const Stereo& sound) {
    const std::vector<double> blocks = Moments(sound);
    // Silence is left out in two passes: the inner mean skips blocks up to -70 LUFS, the outer one
    // also those 10 or more below that first result. A first result of -20 keeps only blocks above
    // -30.
    return ToLufs(Mean(blocks, ToLufs(Mean(blocks, -70)) - 10));
}

double MedianMoment(const Stereo& sound) {
    std::vector<double> moments = Moments(sound);
    const auto middle = moments.begin() + long(moments.size() / 2);
    std::nth_element(moments.begin(), middle, moments.end());
    return ToLufs(*middle);
}

double LoudestMoment(const Samples& sound) {
    std::vector<double> powers = Powers(sound);
    // Four empty tenths at the end give even a sound shorter than 0.4 s a full window.
    powers.resize(powers.size() + 4);
    double loudest = 0;
    for (size_t i = 0; i + 4 <= powers.size(); ++i)
        loudest = std::max(loudest, (powers[i] + powers[i + 1] + powers[i + 2] + powers[i + 3]) / 2);
    return ToLufs(loudest);
}

double TruePeak(const Samples& sound) {
    double peak = 0;
    const auto at = [&](size_t i, int offset) {
        const long place = long(i) + offset;
        return place < 0 || place >= long(sound.size()) ? 0.0 : double(sound[size_t(place)]);
    };
    for (size_t i = 0; i < sound.size(); ++i) {
        peak = std::max(peak, std::abs(double(sound[i])));
        // Looks between the samples only near high ones, which saves most of the work.
        if (std::abs(sound[i]) < peak * 0.6) continue;
        for (const double part : {0.25, 0.5, 0.75}) {
            double x = 0;
            // Interpolates from 16 neighbours, with zeros beyond the ends. As part is never whole,
            // t is never 0.
            for (int n = -7; n <= 8; ++n) {
                const double t = std::numbers::pi * (part - n);
                x += at(i, n) * std::sin(t) / t * (0.5 + 0.5 * std::cos((part - n) * std::numbers::pi / 8.5));
            }
            peak = std::max(peak, std::abs(x));
        }
    }
    return peak;
}

}  // namespace sound
