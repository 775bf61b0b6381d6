/*
 * Renders drums, bells, glass and shaken noise, and plays strokes with them. Play calls the stored
 * function once per stroke and adds the result at the stroke's start, slightly off centre at
 * random. Drum and Bell describe a list of modes for Ring to sound, while Glass and Shaker compute
 * their samples directly.
 */
#include "sounds/instruments/Struck.h"

#include "sounds/kit/Filter.h"
#include "sounds/kit/Modes.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace sound {

Stereo Struck::Play(const std::vector<Stroke>& strokes, Chance& chance) const {
    Stereo sum;
    for (const Stroke& stroke : strokes)
        sum.Add(_hit(stroke, chance), stroke.Start, _gain, chance.Around(0.06));
    return sum;
}

Samples Drum(double hz, double ring, double stick, double force, Chance& chance) {
    // The modes of a round skin; the air below it pulls the lowest together.
    std::vector<Mode> modes;
    const double ratios[] = {1, 1.52, 1.98, 2.18, 2.61, 2.87, 3.4, 3.96};
    for (size_t n = 0; n < std::size(ratios); ++n) {
        // A harder hit excites higher modes: the last one is weighted by about 0.11 at force 1 but
        // 0.004 at force 0.
        const double height = double(n) / (2.0 + 3 * force);
        modes.push_back({hz * ratios[n] * chance.Between(0.995, 1.005),
                         0.55 * std::exp(-height * 1.6) * chance.Between(0.8, 1.1),
                         ring / (1 + 0.7 * double(n))});
    }
    Samples drum = Ring(modes, 0.10 * force + 0.02, 0.045);
    Samples click(SamplesIn(0.05));
    for (size_t i = 0; i < click.size(); ++i)
        click[i] =
            float(chance.Noise() * std::exp(-double(i) / (0.004 * Rate)) * std::min(1.0, double(i) / 20));
    BandPass(click, stick, 0.8);
    Mix(drum, click, 0, 0.9 * force);
    // tanh rounds off peaks, so the drum stays below its force however the modes and the click add
    // up.
    for (float& x : drum) x = float(std::tanh(x * 1.2) * force);
    return drum;
}

Samples Bell(double hz, double ring, double force) {
    return Ring({{hz * 0.5, 0.12, ring * 1.1},
                 {hz, 0.30, ring},
                 {hz * 1.003, 0.10, ring * 0.9},
                 {hz * 1.19, 0.10 * force, ring * 0.6},
                 {hz * 2.0, 0.18, ring * 0.55},
                 {hz * 2.51, 0.10 * force, ring * 0.35},
                 {hz * 3.01, 0.09 * force, ring * 0.28},
                 {hz * 4.07, 0.07 * force, ring * 0.18},
                 {hz * 5.43, 0.05 * force, ring * 0.1}});
}

Samples Glass(double hz, double ring, double force) {
    Samples note(SamplesIn(ring));
    const double turn = 2 * std::numbers::pi * hz / Rate;
    for (size_t i = 0; i < note.size(); ++i) {
        const double t = double(i) / Rate, fade = std::pow(10, -3 * t / ring);
        // The bend fades much faster than the note, so a bright strike settles into a nearly pure
        // tone. More force makes it brighter.
        const double bend = (0.4 + 1.6 * force) * std::pow(10, -7 * t / ring);
        // The last 400 samples go down to nearly zero, as the note is still at a thousandth of its
        // level there.
        const double end = std::min(1.0, double(note.size() - i) / 400);
        note[i] = float(0.4 * force * fade * end * std::min(1.0, double(i) / 30) *
                        std::sin(turn * double(i) + bend * std::sin(3.5 * turn * double(i))));
    }
    return note;
}

Samples Shaker(double hz, double length, double force, Chance& chance) {
    Samples shake(SamplesIn(length));
    for (size_t i = 0; i < shake.size(); ++i) {
        const double t = double(i) / double(shake.size());
        // The noise rises over the first fifth, then decays; the factor 1 - t brings it to zero at
        // the end.
        shake[i] = float(chance.Noise() * std::min(1.0, t * 5) * std::exp(-5 * t) * (1 - t) * force);
    }
    BandPass(shake, hz, 1.1);
    return shake;
}

}  // namespace sound
