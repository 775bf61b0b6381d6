/*
 * Makes looping stereo backgrounds, each chosen by its name from the table Beds. MakeAmbience lets
 * the bed's function lay its sounds into two layers: near stays dry, while far is added softly and
 * once more as echoes. Only then is the sum made into a loop and brought to its loudness. All
 * random values of a bed come from one Chance, so one draw more or less changes what follows it.
 */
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
#include <iterator>
#include <numbers>
#include <stdexcept>

namespace sound {

namespace {

// Seconds in a loop. The times written out in the beds below must fit into it.
constexpr double Length = 72;
// In LUFS, the same for all beds.
constexpr double Loudness = -27;

// Wind in gusts. They come a whole number of times in the loop, so that the loop's end fits its start.
void AddWind(Stereo& sound, double hz, double gain, Chance& chance) {
    // The wind is made 4 s longer than the loop; this rest is later faded into the start.
    const size_t size = SamplesIn(Length), lap = SamplesIn(4);
    for (Samples* side : {&sound.Left, &sound.Right}) {
        Samples wind(size + lap);
        Filter body(hz, 0.9), top(hz * 4, 0.7);
        // Drawn anew for each side, as is the noise, so left and right blow differently.
        const double first = chance.Between(0, 6), second = chance.Between(0, 6);
        for (size_t i = 0; i < wind.size(); ++i) {
            const double turn = 2 * std::numbers::pi * double(i) / double(size);
            // Stays between 0.36 and 1. The two waves come 5 and 13 times in 72 s, about every
            // 14.4 and 5.5 s.
            const double gust = 0.68 + 0.22 * std::sin(5 * turn + first) + 0.1 * std::sin(13 * turn + second);
            // Tuning needs a tangent, so it is done only every 64 samples. Stronger gusts raise
            // the frequency, from about 0.92 to 1.3 times hz.
            if (i % 64 == 0) body.Tune(hz * (0.7 + 0.6 * gust), 0.9);
            const float noise = chance.Noise();
            // The upper band is multiplied by the gust twice, so it grows faster than the body and
            // strong gusts sound brighter.
            wind[i] = float(gain * gust * (body.Band(noise) + 0.1 * gust * top.Band(noise)));
        }
        LowPass(wind, hz * 7);
        // The end fades into the start with equal power.
        for (size_t i = 0; i < lap; ++i) {
            // At the first sample only the rest is heard, and it continues the last sample of the
            // loop without a jump.
            const double way = double(i) / double(lap) * std::numbers::pi / 2;
            wind[i] = float(wind[i] * std::sin(way) + wind[size + i] * std::cos(way));
        }
        // The rest is now part of the start and must go, or it would be heard twice.
        wind.resize(size);
        Mix(*side, wind);
    }
}

// A bird's phrase: short whistles that slide, the same motif with small changes.
Samples Bird(double hz, const std::vector<double>& steps, double tempo, Chance& chance) {
    Samples song;
    double at = 0;
    for (const double step : steps) {
        // Steps are semitones: 12 doubles the frequency, 4 gives 1.26 times hz.
        const double length = tempo * chance.Between(0.8, 1.1), from = hz * std::exp2(step / 12);
        const double slide = chance.Between(-0.12, 0.18);
        Samples note(SamplesIn(length));
        double phase = 0;
        for (size_t i = 0; i < note.size(); ++i) {
            const double t = double(i) / double(note.size());
            // The phase is summed up rather than computed from the time, so the pitch can slide
            // and tremble without clicks.
            phase += 2 * std::numbers::pi * from * (1 + slide * t + 0.01 * std::sin(t * 40)) / Rate;
            // The half sine lets each note begin and end at zero.
            note[i] = float(std::sin(std::numbers::pi * t) * (std::sin(phase) + 0.1 * std::sin(2 * phase)));
        }
        Mix(song, note, at);
        // At least 1.1 lengths lie between two starts, so notes never overlap.
        at += length * chance.Between(1.1, 1.5);
    }
    return song;
}

// Hz is the pitch of step 0, Tempo roughly the seconds per note, and Every roughly the seconds
// from one phrase to the next.
struct Singer {
    double Hz;
    std::vector<double> Steps;
    double Tempo, Every, Pan, Gain;
};

void AddBirds(Stereo& near, const std::vector<Singer>& singers, Chance& chance) {
    // The first phrase falls anywhere within Every, so that the birds do not all start together. A
    // late phrase may run past Length, as the loop is closed only in MakeAmbience.
    for (const Singer& singer : singers)
        for (double at = chance.Between(0, singer.Every); at < Length - 1;
             at += singer.Every * chance.Between(0.6, 1.5))
            near.Add(Bird(singer.Hz, singer.Steps, singer.Tempo, chance), at,
                     singer.Gain * chance.Between(0.5, 1), singer.Pan);
}

void AddDay(Stereo& near, Stereo& far, Chance& chance) {
    AddWind(near, 330, 0.10, chance);
    // The first of these whistles around 2900 Hz, in notes of about 0.09 s, some 9 s apart and
    // left of the middle.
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
        // Each drop starts 35 percent too high and slides down within a few hundredths of a
        // second.
        far.Add(Ring({{hz, 0.5, 0.06}, {hz * 1.6, 0.2, 0.04}}, 0.35, 0.012), at, chance.Between(0.03, 0.12),
                chance.Between(-0.9, 0.9));
    }
    // The last bell gets the smaller pitch number. The crackling follows 9 s after each, at 20, 46
    // and 67 s, still inside the loop.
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
        // One chirp is three notes of about 22 ms, made once for each cricket and then repeated.
        Samples chirp;
        for (int i = 0; i < 3; ++i) Mix(chirp, Bird(hz, {0}, 0.022, chance), i * 0.033);
        // The remainder lets a cricket sing for 12 of every 17 s, and its hz shifts the rest: 4150
        // leaves 2, so the first one is silent from 10 to 15 s, while 4480 leaves 9, silent from 3
        // to 8 s.
        for (double at = 0.2; at < Length - 1; at += beat * chance.Between(0.98, 1.02))
            if (std::fmod(at + hz, 17) < 12) near.Add(chirp, at, 0.012 * chance.Between(0.7, 1), pan);
    }
    // The pan is fixed, so all the crackling comes from one place.
    for (double at = 0; at < Length - 1; at += chance.Between(0.15, 0.6))
        near.Add(Crackle(0.25, 4, 700, 3200, chance), at, 0.035, 0.35);
    // Two pairs of calls, the first from the left and the second from the right.
    for (const double at : {16.0, 17.4, 49.0, 50.5})
        far.Add(Bird(390, {0, -0.5}, 0.42, chance), at, 0.035, at < 30 ? -0.7 : 0.6);
    for (const double at : {31.0, 31.9}) far.Add(Bell(PitchToHz(62), 4, 0.3), at, 0.045, -0.3);
}

// Leaves in the wind, birds, a woodpecker, and trunks that creak.
void AddWood(Stereo& near, Stereo& far, Chance& chance) {
    AddWind(near, 620, 0.07, chance);
    AddWind(near, 2100, 0.02, chance);
    AddBirds(far,
             {{2500, {0, 3, 0}, 0.11, 12, -0.5, 0.05},
              {3300, {5, 2, 0, 0}, 0.07, 16, 0.6, 0.04},
              {620, {0, 0}, 0.35, 24, 0.2, 0.06}},
             chance);
    // Nine knocks in under half a second, the last about half as loud as the first.
    for (const double at : {8.0, 29.0, 52.0})
        for (int i = 0; i < 9; ++i)
            far.Add(Wood(760, 0.05, 0.8, chance), at + i * 0.055, 0.05 * (1 - 0.06 * i),
                    at > 20 ? 0.6 : -0.7);
    // Far below a bird's range and with notes of about 0.7 s, the same whistle becomes a creak.
    for (const double at : {19.0, 41.0, 63.0})
        near.Add(Bird(chance.Between(95, 150), {0, 1, -1}, 0.7, chance), at, 0.03, chance.Between(-0.8, 0.8));
}

// A slow river: its broad noise, gurgling at the bank, and wood that knocks against wood.
void AddWater(Stereo& near, Stereo& far, Chance& chance) {
    AddWind(near, 420, 0.10, chance);
    AddWind(near, 1300, 0.035, chance);
    // The third argument is a whole number from 3 to 6, as Between stays below its upper end here.
    for (double at = 0.3; at < Length - 1; at += chance.Between(0.5, 1.9))
        near.Add(
            Wet(chance.Between(0.3, 0.8), chance.Between(380, 820), 3 + int(chance.Between(0, 4)), chance),
            at, chance.Between(0.015, 0.05), chance.Between(-0.9, 0.9));
    for (double at = 5; at < Length - 2; at += chance.Between(6, 12))
        near.Add(Wood(170, 0.18, 0.5, chance), at, 0.05, chance.Between(-0.5, 0.5));
    AddBirds(far, {{980, {0, -2, -2}, 0.2, 23, 0.7, 0.04}}, chance);
}

// Strong wind on open heights, with gulls.
void AddHeights(Stereo& near, Stereo& far, Chance& chance) {
    AddWind(near, 210, 0.14, chance);
    AddWind(near, 760, 0.05, chance);
    // Wind in the far layer also gets echoes, unlike the two above.
    AddWind(far, 1500, 0.015, chance);
    AddBirds(far, {{1500, {3, 0, 0, -2}, 0.22, 17, -0.6, 0.045}, {1320, {4, 0}, 0.3, 27, 0.5, 0.035}},
             chance);
    for (double at = 4; at < Length - 1; at += chance.Between(5, 11))
        near.Add(Paper(chance.Between(0.2, 0.5), 0.4, chance), at, 0.03, chance.Between(-0.8, 0.8));
}

// Scratching quills, pages that are turned, and steps that pass by.
void AddHall(Stereo& near, Stereo& far, Chance& chance) {
    AddWind(near, 110, 0.10, chance);
    AddWind(near, 560, 0.04, chance);
    // Three fixed places, each with its own random times. A burst has five strokes; the gap is
    // drawn anew and multiplied by i, so they come unevenly and the last starts 0.52 to 0.76 s
    // after the first.
    for (const double pan : {-0.7, 0.1, 0.8})
        for (double at = chance.Between(0, 3); at < Length - 2; at += chance.Between(1.4, 4.5))
            for (int i = 0; i < 5; ++i)
                far.Add(Crackle(0.11, 14, 1800, 5200, chance), at + i * chance.Between(0.13, 0.19), 0.05,
                        pan);
    for (const double at : {7.0, 22.0, 39.0, 61.0})
        far.Add(Paper(0.5, 0.6, chance), at, 0.07, chance.Between(-0.8, 0.8));
    // Nine steps, 0.62 s apart, go from pan -0.8 to 0.64 while their gain falls to 44 percent.
    for (const double start : {13.0, 46.0})
        for (int i = 0; i < 9; ++i)
            far.Add(Thud(95, 0.12, 0.5, chance), start + i * 0.62, 0.05 * (1 - 0.07 * i), -0.8 + 0.18 * i);
    far.Add(Bell(PitchToHz(55), 6, 0.3), 33, 0.05, 0.4);
}

// The background sound of a board.
struct Bed {
    const char* Name;
    // Gets both layers empty and may fill them to any length.
    void (*Add)(Stereo& near, Stereo& far, Chance& chance);
    // Another seed gives other times and pitches for the same kind of sounds.
    int Seed;
    double Ring;  // seconds until an echo has died away
};
// A new row is enough to add a bed: the list of names and the search both read this table.
constexpr Bed Beds[]{{"ambience_day", AddDay, 61, 1.2},     {"ambience_crypt", AddCrypt, 62, 5},
                     {"ambience_dusk", AddDusk, 63, 1.8},   {"ambience_wood", AddWood, 64, 1.5},
                     {"ambience_water", AddWater, 65, 1.0}, {"ambience_wind", AddHeights, 66, 1.4},
                     {"ambience_hall", AddHall, 67, 3.2}};

}  // namespace

std::vector<std::string> Ambiences() {
    std::vector<std::string> names;
    for (const Bed& bed : Beds) names.emplace_back(bed.Name);
    return names;
}

Stereo MakeAmbience(const std::string& name) {
    const Bed* bed =
        std::find_if(std::begin(Beds), std::end(Beds), [&](const Bed& one) { return one.Name == name; });
    if (bed == std::end(Beds)) throw std::runtime_error("no ambience \"" + name + "\"");
    Stereo near, far;
    Chance chance(bed->Seed);
    bed->Add(near, far, chance);
    // A soft direct part of the far sounds; near must not take in far before this point, or the
    // beds' own near sounds could not stay dry.
    near.Add(far, 0.35);
    // The echoes run on after the last sound, in the crypt for more than 5 s, so they must be
    // added before the loop is closed.
    near.Add(Reverberate(far, {.Ring = bed->Ring, .Bright = 3500, .Delay = 0.04, .Size = 1.3}), 1);
    near.Left = Looped(near.Left, Length);
    near.Right = Looped(near.Right, Length);
    // Comes last, because closing the loop can change the level and the peaks. With true, the
    // limiter treats the end and the start as neighbours.
    Master(near, Loudness, true);
    return near;
}

}  // namespace sound
