#include "sounds/music/Ambience.h"

#include "sounds/effects/Matter.h"
#include "sounds/instruments/Instrument.h"
#include "sounds/instruments/Struck.h"
#include "sounds/kit/Filter.h"
#include "sounds/kit/Level.h"
#include "sounds/kit/Modes.h"
#include "sounds/kit/Reverb.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <stdexcept>

namespace sound {

namespace {

constexpr double Length = 72;
constexpr double Loudness = -27;

// Wind in gusts. Every swell has a whole number of turns in the loop.
void AddWind(Stereo& sound, double hz, double gain, Chance& chance) {
    const size_t size = SamplesIn(Length), lap = SamplesIn(4);
    for (Samples* side : {&sound.Left, &sound.Right}) {
        Samples wind(size + lap);
        Filter body(hz, 0.9), top(hz * 4, 0.7);
        const double first = chance.Between(0, 6), second = chance.Between(0, 6);
        for (size_t i = 0; i < wind.size(); ++i) {
            const double turn = 2 * std::numbers::pi * double(i) / double(size);
            const double gust = 0.68 + 0.22 * std::sin(5 * turn + first) + 0.1 * std::sin(13 * turn + second);
            if (i % 64 == 0) body.Tune(hz * (0.7 + 0.6 * gust), 0.9);
            const float noise = chance.Noise();
            wind[i] = float(gain * gust * (body.Band(noise) + 0.1 * gust * top.Band(noise)));
        }
        LowPass(wind, hz * 7);
        // The end fades into the start with equal power.
        for (size_t i = 0; i < lap; ++i) {
            const double way = double(i) / double(lap) * std::numbers::pi / 2;
            wind[i] = float(wind[i] * std::sin(way) + wind[size + i] * std::cos(way));
        }
        wind.resize(size);
        Mix(*side, wind);
    }
}

// A bird's phrase: short whistles that slide, the same motif with small changes.
Samples Bird(double hz, const std::vector<double>& steps, double tempo, Chance& chance) {
    Samples song;
    double at = 0;
    for (const double step : steps) {
        const double length = tempo * chance.Between(0.8, 1.1), from = hz * std::exp2(step / 12);
        const double slide = chance.Between(-0.12, 0.18);
        Samples note(SamplesIn(length));
        double phase = 0;
        for (size_t i = 0; i < note.size(); ++i) {
            const double t = double(i) / double(note.size());
            phase += 2 * std::numbers::pi * from * (1 + slide * t + 0.01 * std::sin(t * 40)) / Rate;
            note[i] = float(std::sin(std::numbers::pi * t) * (std::sin(phase) + 0.1 * std::sin(2 * phase)));
        }
        Mix(song, note, at);
        at += length * chance.Between(1.1, 1.5);
    }
    return song;
}

struct Singer {
    double Hz;
    std::vector<double> Steps;
    double Tempo, Every, Pan, Gain;
};

void AddBirds(Stereo& near, const std::vector<Singer>& singers, Chance& chance) {
    for (const Singer& singer : singers)
        for (double at = chance.Between(0, singer.Every); at < Length - 1;
             at += singer.Every * chance.Between(0.6, 1.5))
            near.Add(Bird(singer.Hz, singer.Steps, singer.Tempo, chance), at,
                     singer.Gain * chance.Between(0.5, 1), singer.Pan);
}

void AddDay(Stereo& near, Stereo& far, Chance& chance) {
    AddWind(near, 330, 0.10, chance);
    AddBirds(near, {{2900, {0, 4, 2, 4}, 0.09, 9, -0.6, 0.035}, {2300, {0, 0, 5}, 0.14, 13, 0.7, 0.03}},
             chance);
    AddBirds(far, {{3600, {0, 2, 0, 2, 0, 2, 5}, 0.06, 11, 0.2, 0.05}, {1150, {0, -3}, 0.28, 19, -0.3, 0.05}},
             chance);
}

void AddCrypt(Stereo& near, Stereo& far, Chance& chance) {
    AddWind(near, 120, 0.15, chance);
    AddWind(near, 520, 0.02, chance);
    for (double at = 1; at < Length; at += chance.Between(1.2, 5)) {
        const double hz = chance.Between(900, 1900);
        far.Add(Ring({{hz, 0.5, 0.06}, {hz * 1.6, 0.2, 0.04}}, 0.35, 0.012), at, chance.Between(0.03, 0.12),
                chance.Between(-0.9, 0.9));
    }
    for (const double at : {11.0, 37.0, 58.0}) {
        far.Add(Bell(PitchToHz(at > 50 ? 43 : 48), 7, 0.3), at, 0.07, chance.Between(-0.5, 0.5));
        far.Add(Crackle(0.9, 9, 250, 900, chance), at + 9, 0.07, chance.Between(-0.9, 0.9));
    }
}

void AddDusk(Stereo& near, Stereo& far, Chance& chance) {
    AddWind(near, 240, 0.08, chance);
    // Crickets: each keeps its own beat and rests now and then.
    for (const auto& [hz, beat, pan] :
         {std::tuple{4150.0, 0.52, -0.8}, {4480.0, 0.61, 0.75}, {3900.0, 0.8, 0.1}}) {
        Samples chirp;
        for (int i = 0; i < 3; ++i) Mix(chirp, Bird(hz, {0}, 0.022, chance), i * 0.033);
        for (double at = 0.2; at < Length - 1; at += beat * chance.Between(0.98, 1.02))
            if (std::fmod(at + hz, 17) < 12) near.Add(chirp, at, 0.012 * chance.Between(0.7, 1), pan);
    }
    for (double at = 0; at < Length - 1; at += chance.Between(0.15, 0.6))
        near.Add(Crackle(0.25, 4, 700, 3200, chance), at, 0.035, 0.35);
    for (const double at : {16.0, 17.4, 49.0, 50.5})
        far.Add(Bird(390, {0, -0.5}, 0.42, chance), at, 0.035, at < 30 ? -0.7 : 0.6);
    for (const double at : {31.0, 31.9}) far.Add(Bell(PitchToHz(62), 4, 0.3), at, 0.045, -0.3);
}

}  // namespace

std::vector<std::string> Ambiences() { return {"ambience_day", "ambience_crypt", "ambience_dusk"}; }

Stereo MakeAmbience(const std::string& name) {
    Stereo near, far;
    double ring = 1.2;
    if (name == "ambience_day") {
        Chance chance(61);
        AddDay(near, far, chance);
    } else if (name == "ambience_crypt") {
        Chance chance(62);
        AddCrypt(near, far, chance);
        ring = 5;
    } else if (name == "ambience_dusk") {
        Chance chance(63);
        AddDusk(near, far, chance);
        ring = 1.8;
    } else {
        throw std::runtime_error("no ambience \"" + name + "\"");
    }
    near.Add(far, 0.35);
    near.Add(Reverberate(far, {.Ring = ring, .Bright = 3500, .Delay = 0.04, .Size = 1.3}), 1);
    near.Left = Looped(near.Left, Length);
    near.Right = Looped(near.Right, Length);
    Master(near, Loudness, true);
    return near;
}

}  // namespace sound
