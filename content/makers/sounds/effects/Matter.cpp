/*
 * Synthesizes the raw layers from which the effect recipes are mixed, as mono samples. Struck
 * sounds sum a few decaying modes and add a Puff, a short burst of filtered noise, for the moment
 * of contact. Air, voice and rumble are instead computed sample by sample through filters, with an
 * envelope over their share of the length. The remaining functions arrange notes in time, add a
 * room or fold a sound into a loop. Random draws make repeated calls differ slightly.
 */
#include "sounds/effects/Matter.h"

#include "sounds/instruments/Plucked.h"
#include "sounds/instruments/Struck.h"
#include "sounds/kit/Filter.h"
#include "sounds/kit/Modes.h"
#include "sounds/kit/Reverb.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace sound {

Samples Wood(double hz, double ring, double force, Chance& chance) {
    std::vector<Mode> modes;
    for (const double ratio : {1.0, 2.41, 3.87, 5.1}) {
        // Force changes the colour more than the loudness: the lowest mode keeps its gain, while
        // the one at 5.1 rises from 0.07 of it at force 0 to 0.2 at force 1.
        const double fall = 1 / std::pow(ratio, 1.6 - 0.6 * force);
        // Higher modes die sooner, in proportion to their ratio, which keeps the knock dry.
        modes.push_back({hz * ratio * chance.Between(0.98, 1.02), 0.6 * fall, ring / ratio});
    }
    Samples knock = Ring(modes);
    Mix(knock, Puff(hz * 3, 0.8, 0.012, 0.5 * force, chance));
    return knock;
}

Samples Metal(double hz, double ring, double force, Chance& chance) {
    std::vector<Mode> modes;
    for (const double ratio : {1.0, 1.47, 2.09, 2.76, 3.39, 4.61, 5.40, 7.13, 8.93}) {
        // With more force the high modes keep more of their strength: at ratio 8.93 the factor
        // grows from 0.14 to 0.65.
        const double gain = std::pow(ratio, -0.9 + 0.7 * force) * chance.Between(0.1, 0.3);
        // Two tones of almost the same pitch make the sound waver, as that of a struck metal plate does.
        const double one = hz * ratio * chance.Between(0.985, 1.015);
        modes.push_back({one, gain, ring / std::sqrt(ratio)});
        // The weaker twin keeps the waver from reaching silence. At 500 Hz the two lie 2 Hz apart
        // and beat twice a second.
        modes.push_back({one * 1.004, gain * 0.6, ring / std::sqrt(ratio) * 0.8});
    }
    Samples clang = Ring(modes);
    // The cap holds the noise at 9000 Hz for any plate above 1500 Hz.
    Mix(clang, Puff(std::min(hz * 6, 9000.0), 0.7, 0.015, 0.7 * force, chance));
    return clang;
}

Samples Coin(Chance& chance) {
    // One draw sets all four modes, so coins differ in pitch but keep the same intervals.
    const double hz = chance.Between(3300, 4700);
    Samples coin =
        Ring({{hz, 0.35, 0.28}, {hz * 1.51, 0.3, 0.2}, {hz * 2.22, 0.18, 0.12}, {hz * 0.52, 0.08, 0.05}});
    Mix(coin, Puff(7000, 0.8, 0.006, 0.3, chance));
    return coin;
}

// Force scales just the noise burst; the three tones have fixed gains. To make the whole thud
// softer, lower the gain when mixing it.
Samples Thud(double hz, double ring, double force, Chance& chance) {
    Samples thud =
        Ring({{hz, 0.9, ring}, {hz * 1.7, 0.35, ring * 0.5}, {hz * 2.6, 0.2, ring * 0.3}}, 0.5, 0.02);
    Mix(thud, Puff(hz * 5, 0.6, 0.05, 0.7 * force, chance));
    return thud;
}

Samples Puff(double hz, double sharpness, double length, double force, Chance& chance) {
    // The buffer is twice the nominal length: the decay stands at 3 percent after one length and
    // below 0.1 percent after two, so the end is not heard as a cut.
    Samples puff(SamplesIn(length * 2));
    for (size_t i = 0; i < puff.size(); ++i) {
        const double t = double(i) / Rate;
        // The ramp over the first 0.8 ms avoids a hard edge at the start.
        puff[i] = float(chance.Noise() * force * std::min(1.0, t / 0.0008) * std::exp(-t * 3.5 / length));
    }
    BandPass(puff, hz, sharpness);
    return puff;
}

Samples Whoosh(double length, double from, double over, double to, double peak, Chance& chance) {
    Samples air(SamplesIn(length));
    Filter near(from, 1.6), wide(from, 0.7), dull(from, 0.7);
    for (size_t i = 0; i < air.size(); ++i) {
        const double t = double(i) / double(air.size());
        const double way = t < peak ? t / peak : (t - peak) / (1 - peak);
        if (i % 32 == 0) {
            // The pitch moves by equal ratios, not equal steps: halfway from 300 to 1500 Hz it is
            // at 671. All three frequencies must therefore be above zero.
            const double hz = t < peak ? from * std::pow(over / from, way) : over * std::pow(to / over, way);
            near.Tune(hz, 1.6);
            wide.Tune(hz * 1.7, 0.7);
            dull.Tune(hz * 2.6, 0.7);
        }
        // Squared, so the swell is steep near the peak: halfway up it is at a quarter.
        const double arch = t < peak ? way * way : (1 - way) * (1 - way);
        const float noise = chance.Noise();
        air[i] = float(dull.Low(near.Band(noise) + 0.4 * wide.Band(noise)) * arch);
    }
    return air;
}

Samples Paper(double length, double force, Chance& chance) {
    Samples sheet;
    // Overlaps tiny bursts 2 to 11 ms apart, about 30 of them in 0.2 s. The arch starts near 0.3,
    // is fullest a little before the middle and sinks towards zero.
    for (double t = 0; t < length; t += chance.Between(0.002, 0.011)) {
        const double arch = std::sin(std::numbers::pi * std::min(1.0, t / length * 0.9 + 0.1));
        Mix(sheet,
            Puff(chance.Between(1800, 6500), 0.9, chance.Between(0.004, 0.014),
                 force * arch * chance.Between(0.2, 0.8), chance),
            t);
    }
    return sheet;
}

Samples Crackle(double length, int count, double low, double high, Chance& chance) {
    Samples breaks;
    for (int i = 0; i < count; ++i) {
        // The power crowds the snaps to the front: half of them fall in the first 31 percent.
        const double at = length * std::pow(chance.Between(0, 1), 1.7);
        const double hz = low * std::pow(high / low, chance.Between(0, 1));
        Samples piece = Ring({{hz, 0.5, 0.03}, {hz * 2.3, 0.3, 0.015}});
        Mix(piece, Puff(hz * 2, 0.9, 0.008, 0.5, chance));
        Mix(breaks, piece, at, chance.Between(0.2, 1) * (1 - 0.7 * at / length));
    }
    return breaks;
}

Samples Wet(double length, double hz, int count, Chance& chance) {
    // Half the length is passed because a Puff lasts twice what it is given.
    Samples wet = Puff(hz * 3, 0.8, length * 0.5, 0.6, chance);
    for (int i = 0; i < count; ++i) {
        const double start = hz * chance.Between(0.8, 2.2), ring = chance.Between(0.03, 0.08);
        Mix(wet, Ring({{start, 0.5, ring}}, chance.Between(-0.5, 0.9), ring / 3),
            chance.Between(0, length * 0.7), chance.Between(0.3, 1));
    }
    return wet;
}

Samples Throat(double length, double from, double to, double rough, Chance& chance, Vowel mouth) {
    Samples voice(SamplesIn(length));
    // A rougher voice gets a larger throat: at rough 1 all resonances drop to 0.6 of their
    // frequency.
    const double size = 1 - 0.4 * rough;
    Filter first(mouth.First * size, 5), second(mouth.Second * size, 6), third(2500 * size, 6);
    double phase = 0, shake = 0;
    for (size_t i = 0; i < voice.size(); ++i) {
        const double t = double(i) / double(voice.size());
        if (i % 64 == 0) shake = chance.Around(0.02 + 0.13 * rough);
        // Adding up the phase in turns keeps the wave unbroken while the pitch slides and shakes.
        // The shake is redrawn every 64 samples.
        phase += from * std::pow(to / from, t) * (1 + shake) / Rate;
        phase -= std::floor(phase);
        // The pulse averages about 0.14 over a turn; subtracting that removes nearly all of its
        // constant offset.
        const double pulse = std::exp(-phase * 7) - 0.14, breath = chance.Noise() * (0.12 + 0.3 * rough);
        const double x = pulse + breath;
        const double arch = std::min(1.0, t * 14) * std::pow(1 - t, 1.3);
        voice[i] = float(arch * (first.Band(x) + 0.7 * second.Band(x) + 0.35 * third.Band(x) + 0.1 * x));
    }
    LowPass(voice, 3600 * size);
    LowPass(voice, 5000 * size);
    return voice;
}

Samples Rumble(double length, double hz, Chance& chance) {
    Samples roll(SamplesIn(length));
    Filter deep(hz, 1.2), deeper(hz * 1.5, 0.7);
    double swell = 0, aim = 1;
    for (size_t i = 0; i < roll.size(); ++i) {
        const double t = double(i) / double(roll.size());
        if (i % 2000 == 0) aim = chance.Between(0.3, 1);
        // Closes about 80 percent of the gap before the next aim is drawn 2000 samples later, so
        // the level drifts without jumps.
        swell += 0.0008 * (aim - swell);
        roll[i] = float(3 * deeper.Low(deep.Band(chance.Noise())) * swell * std::min(1.0, t * 20) * (1 - t));
    }
    return roll;
}

Samples Chimes(std::initializer_list<int> pitches, double apart, double ring, double force) {
    Samples sum;
    double at = 0;
    for (const int pitch : pitches) {
        Mix(sum, Glass(PitchToHz(pitch), ring, force), at);
        at += apart;
    }
    return sum;
}

Samples Plucks(std::initializer_list<int> pitches, double apart, double force, Chance& chance) {
    const String lute{.Ring = 0.9, .Dull = 0.25, .Place = 0.17, .Finger = 5200};
    Samples sum;
    double at = 0;
    for (const int pitch : pitches) {
        Mix(sum, Pluck(lute, PitchToHz(pitch), force, chance), at);
        at += apart;
    }
    return sum;
}

Samples InRoom(const Samples& dry, double ring, double wet) {
    // The same signal feeds both sides; adding each at half of `wet` folds the answer back to mono
    // over the full dry sound.
    const Stereo answer = Reverberate({dry, dry}, {.Ring = ring, .Delay = 0.006, .Size = 0.55});
    Samples sum = dry;
    Mix(sum, answer.Left, 0, wet / 2);
    Mix(sum, answer.Right, 0, wet / 2);
    return sum;
}

Samples Looped(const Samples& sound, double length) {
    Samples loop(SamplesIn(length));
    // What runs past the end is added to the start: of 5 s in a 4 s loop, the last second lies
    // over the first. The length must come to at least one sample.
    for (size_t i = 0; i < sound.size(); ++i) loop[i % loop.size()] += sound[i];
    return loop;
}

}  // namespace sound
