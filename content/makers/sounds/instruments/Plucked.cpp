/*
 * Makes plucked notes from a loop of noise one period long that is filtered a little on each pass,
 * so it turns into a fading tone. Pluck renders one note; Play ends or fades it, places it by
 * pitch and adds it to the sum. The body's resonances are applied once to the finished sum.
 */
#include "sounds/instruments/Plucked.h"

#include "sounds/kit/Filter.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace sound {

Samples Pluck(const String& string, double hz, double force, Chance& chance) {
    const double turn = 2 * std::numbers::pi * hz / Rate, period = Rate / hz;
    const double ring = string.Ring * std::pow(220 / hz, 0.45);
    // The loss per period: 220 Hz with a ring of 4 seconds makes 880 periods, which together give
    // 10^-3, or -60 dB.
    const double keep = std::pow(10, -3 / (hz * ring)), dull = string.Dull * (1.15 - 0.3 * force);

    // One period of the note is the length of the line, plus the delay of the filter that dulls the note,
    // plus the delay `rest` of an all-pass filter, 0.3 to 1.3 samples.
    const double delayed = std::atan2(dull * std::sin(turn), 1 - dull + dull * std::cos(turn)) / turn;
    // Subtracting 0.3 before truncating keeps the rest at 0.3 or more, where the all-pass stays
    // well behaved.
    const size_t length = size_t(period - delayed - 0.3);
    const double rest = period - delayed - double(length), pass = (1 - rest) / (1 + rest);

    Samples first(length);
    for (float& x : first) x = chance.Noise();
    Filter finger(std::max(string.Finger * (0.25 + 0.75 * force), hz * 1.5), 0.6);
    // The first round only settles the filter, so that the line's start joins its end without a
    // jump.
    for (int round = 0; round < 2; ++round)
        for (size_t i = 0; i < length; ++i) {
            const double soft = finger.Low(first[i]);
            if (round) first[i] = float(soft);
        }
    double mean = 0, power = 0;
    for (const float x : first) mean += x / double(length);
    for (float& x : first) power += (x - mean) * (x - mean) / double(length);
    // Dividing by the root of the power makes loudness independent of the random noise and the
    // filter.
    const double level = 0.35 * force / std::sqrt(power);

    const size_t back = std::max<size_t>(1, size_t(double(length) * string.Place));
    Samples line(length);
    // Subtracting a copy shifted by the plucking point weakens the harmonics that have a node
    // there. Adding length first keeps the unsigned index from wrapping.
    for (size_t i = 0; i < length; ++i)
        line[i] = float((first[i] - first[(i + length - back) % length]) * 0.7 * level);

    Samples note(SamplesIn(std::min(ring, 6.0)));
    double before = 0, passIn = 0, passOut = 0;
    for (size_t i = 0, at = 0; i < note.size(); ++i) {
        const double x = line[at];
        // The finger lets go within a millisecond, not at once.
        note[i] = float(x * std::min(1.0, double(i) / 40));
        const double soft = keep * ((1 - dull) * x + dull * before);
        before = x;
        passOut = pass * soft + passIn - pass * passOut;
        passIn = soft;
        line[at] = float(passOut);
        if (++at == length) at = 0;
    }
    return note;
}

Stereo Plucked::Play(const std::vector<Stroke>& strokes, Chance& chance) const {
    Stereo sum;
    for (const Stroke& stroke : strokes) {
        Samples note = Pluck(_string, PitchToHz(stroke.Pitch), stroke.Force, chance);
        // An undamped note fades over its last 0.05 seconds, since the 6 second limit may cut it
        // while it still sounds.
        const size_t end = _string.Damped ? SamplesIn(stroke.Length) : note.size() - SamplesIn(0.05);
        for (size_t i = end; i < note.size(); ++i)
            note[i] *= float(std::exp(-double(i - end) / (_string.Damped ? 2200 : 500)));
        if (_string.Damped) note.resize(std::min(note.size(), end + SamplesIn(0.4)));
        sum.Add(note, stroke.Start, _string.Gain,
                std::clamp((stroke.Pitch - 62) / 24.0, -1.0, 1.0) * _string.Width);
    }
    for (const Formant& body : _string.Body)
        for (Samples* side : {&sum.Left, &sum.Right}) Shape(*side, body.Hz, body.Hz / body.Width, body.Gain);
    return sum;
}

}  // namespace sound
