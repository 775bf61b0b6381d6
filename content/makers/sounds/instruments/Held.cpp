/*
 * Synthesises sustained notes by reading two stored waves, a soft and a loud one, and blending
 * them by the current loudness. Play draws the waves once per pitch, then has PlayOne render each
 * stroke anew for each player and adds the results to a stereo sum. PlayOne draws its random
 * values first and then runs one loop, in which slow controls change per block and the wave, noise
 * and gain per sample.
 */
#include "sounds/instruments/Held.h"

#include "sounds/kit/Filter.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace sound {

namespace {

constexpr double Turn = 2 * std::numbers::pi;
// Pitch, gain slope and blend are worked out once per this many samples, since exp2 and sin for
// every sample would be costly.
constexpr size_t Block = 32;

double Smooth(double x) {
    x = std::clamp(x, 0.0, 1.0);
    return x * x * (3 - 2 * x);
}

// Phase must be in [0, 1). Close to 1 this reads wave[WaveSize], so a wave needs one entry more
// than WaveSize.
float At(const Samples& wave, double phase) {
    const double place = phase * WaveSize;
    const size_t whole = size_t(place);
    const float part = float(place - double(whole));
    return wave[whole] + (wave[whole + 1] - wave[whole]) * part;
}

}  // namespace

Stereo Held::Play(const std::vector<Stroke>& strokes, Chance& chance) const {
    std::map<int, Waves> waves;
    Stereo sum;
    for (const Stroke& stroke : strokes) {
        Waves& drawn = waves[stroke.Pitch];
        // An empty wave marks a pitch not met before in this call.
        if (drawn.Soft.empty()) {
            const double hz = PitchToHz(stroke.Pitch);
            drawn = {DrawWave(_manner.Colour, hz, 0), DrawWave(_manner.Colour, hz, 1)};
        }
        for (int player = 0; player < _manner.Players; ++player) {
            // Seats run from -1 to 1: five players get -1, -0.5, 0, 0.5 and 1. A single one sits
            // at 0, which also avoids dividing by zero.
            const double seat = _manner.Players == 1 ? 0 : 2.0 * player / (_manner.Players - 1) - 1;
            // The first player is on time, so the group keeps the beat.
            const double late = player ? chance.Between(0, 0.025) : 0;
            sum.Add(PlayOne(stroke, drawn, chance), stroke.Start + late,
                    _manner.Gain / std::sqrt(double(_manner.Players)), seat * _manner.Width);
        }
    }
    return sum;
}

Samples Held::PlayOne(const Stroke& stroke, const Waves& waves, Chance& chance) const {
    const Manner& manner = _manner;
    // Short notes get a shorter attack.
    const double attack =
        std::min(manner.Attack * (stroke.From ? 0.6 : 1.0) * (1.3 - 0.6 * stroke.Force), stroke.Length * 0.5);
    const double release = std::min(manner.Release, 0.05 + stroke.Length * 0.6);
    Samples note(SamplesIn(stroke.Length + release));
    const double hz = PitchToHz(stroke.Pitch + chance.Around(manner.Apart / 200));
    const double vibratoHz = manner.VibratoHz * chance.Between(0.93, 1.07);
    const double drift = chance.Between(0.25, 0.7), driftAt = chance.Between(0, Turn);
    const double swing = chance.Between(0, Turn);
    // In semitones: a note of 67 after 60 starts at most 2 below its pitch. Without a note before,
    // it starts a quarter below.
    const double slide = stroke.From ? std::clamp(stroke.From - stroke.Pitch, -2, 2) : -0.25;
    Filter breath(hz * manner.BreathAt, 1.5), chiff(hz * 3.5, 1.2);
    double phase = chance.Between(0, 1), step = 0, gain = 0, gainStep = 0, loud = 0;

    const auto envelope = [&](double t) {
        const double held = stroke.Length;
        const double rise = Smooth(t / attack);
        // A long note grows louder towards its middle and softer again.
        const double arch =
            held > 0.7 ? 0.86 + 0.14 * std::sin(std::numbers::pi * std::min(1.0, t / held)) : 1;
        return rise * arch * (t > held ? 1 - Smooth((t - held) / release) : 1);
    };
    for (size_t i = 0; i < note.size(); ++i) {
        if (i % Block == 0) {
            const double t = double(i) / Rate;
            const double depth = Smooth((t - manner.VibratoAfter) / 0.5) * manner.VibratoCents;
            const double vibrato = std::sin(swing + Turn * vibratoHz * t);
            const double cents = depth * vibrato + 3 * std::sin(driftAt + Turn * drift * t) +
                                 100 * slide * std::exp(-t / manner.Glide);
            step = hz * std::exp2(cents / 1200) / Rate;
            // The gain is computed one block ahead and reached in a straight line, which avoids
            // audible steps.
            const double next = envelope(t + double(Block) / Rate) * (1 + 0.006 * depth * vibrato);
            gainStep = (next - gain) / Block;
            loud = std::clamp((0.25 + stroke.Force) * next - 0.2, 0.0, 1.0);
        }
        double x = At(waves.Soft, phase) * (1 - loud) + At(waves.Loud, phase) * loud;
        if (manner.Breath > 0) x += manner.Breath * 3 * breath.Band(chance.Noise());
        if (manner.Chiff > 0 && i < 3000)
            x += manner.Chiff * 3 * chiff.Band(chance.Noise()) * std::exp(-double(i) / 900);
        note[i] = float(x * gain * stroke.Force * 0.3);
        gain += gainStep;
        phase += step;
        // One subtraction is enough while the step stays below 1, that is, while the frequency is
        // below the sample rate.
        if (phase >= 1) phase -= 1;
    }
    return note;
}

}  // namespace sound
