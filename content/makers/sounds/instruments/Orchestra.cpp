/*
 * Maps instrument names to functions that build them. FindInstrument looks up a name and calls its
 * function, so each call returns a new object that the caller owns. Three helpers wrap the
 * settings in a Held, a Plucked or a Struck: the first two take a struct of settings, the third a
 * gain and a function that renders one stroke. The settings rely on the defaults of their structs,
 * so changing a default there also changes each instrument here that does not name the field.
 * PitchToHz serves the other instrument sources too.
 */
#include "sounds/instruments/Held.h"
#include "sounds/instruments/Plucked.h"
#include "sounds/instruments/Struck.h"

#include <cmath>
#include <functional>
#include <map>
#include <stdexcept>

namespace sound {

namespace {

std::unique_ptr<Instrument> Hold(Manner manner) { return std::make_unique<Held>(std::move(manner)); }
std::unique_ptr<Instrument> Strings(String string) { return std::make_unique<Plucked>(std::move(string)); }
// The gain comes first so that the table entries can end with their lambda; the constructor takes
// the two the other way round.
std::unique_ptr<Instrument> Strike(double gain, Struck::Hit hit) {
    return std::make_unique<Struck>(std::move(hit), gain);
}

// Resonances of a violin, of a cello and of a mouth that sings "ah".
const std::vector<Formant> Violin{{290, 90, 0.9}, {480, 130, 1.0}, {1050, 350, 0.7}, {2600, 1000, 1.0}};
// These start much lower than the violin's, at 110 instead of 290. Staccato and basses use them
// too, so a change here alters three instruments.
const std::vector<Formant> Cello{
    {110, 40, 0.7}, {210, 70, 1.0}, {420, 160, 0.8}, {900, 400, 0.5}, {2100, 900, 0.6}};
const std::vector<Formant> Ah{{650, 110, 1.2}, {1080, 130, 0.7}, {2650, 250, 0.18}, {3300, 400, 0.1}};

// Fields in the braces must keep the order in which their struct declares them, or the code does
// not compile.
const std::map<std::string, std::function<std::unique_ptr<Instrument>()>> Players{
    {"flute",
     [] {
         // With force 0.5 the attack is the 0.05 given here; with force 1 it shrinks to 0.035, as
         // PlayOne multiplies it by 1.3 - 0.6 * force.
         return Hold({.Colour = {3.0, 1.9, 0.8, 1.0, {}},
                      .Attack = 0.05,
                      .Release = 0.09,
                      .VibratoHz = 4.9,
                      .VibratoCents = 9,
                      .VibratoAfter = 0.25,
                      .Breath = 0.05,
                      .BreathAt = 2,
                      .Chiff = 0.16,
                      .Gain = 0.8});
     }},
    {"whistle",
     [] {
         // Breath noise at 1.5 times the note lies between its first two harmonics: at 660 Hz for
         // a note of 440.
         return Hold({.Colour = {2.6, 1.6, 0.55, 1.0, {}},
                      .Attack = 0.03,
                      .Release = 0.06,
                      .VibratoHz = 5.4,
                      .VibratoCents = 7,
                      .VibratoAfter = 0.3,
                      .Breath = 0.035,
                      .BreathAt = 1.5,
                      .Chiff = 0.22,
                      .Gain = 0.6});
     }},
    {"oboe",
     [] {
         return Hold(
             {.Colour = {1.3, 0.6, 1.0, 0.12, {{1080, 260, 1.0}, {2800, 500, 0.35}, {500, 300, 0.35}}},
              .Attack = 0.035,
              .Release = 0.07,
              .VibratoHz = 5.1,
              .VibratoCents = 9,
              .VibratoAfter = 0.3,
              .Breath = 0.008,
              .BreathAt = 3,
              .Chiff = 0.05,
              .Gain = 0.5});
     }},
    {"clarinet",
     [] {
         // The vibrato's speed and delay are not set, so they stay at 5.2 Hz and 0.35 seconds.
         return Hold({.Colour = {1.9, 1.1, 0.2, 0.6, {{1500, 700, 0.5}, {350, 250, 0.5}}},
                      .Attack = 0.045,
                      .Release = 0.08,
                      .VibratoCents = 3,
                      .Breath = 0.012,
                      .BreathAt = 3,
                      .Chiff = 0.04,
                      .Gain = 0.75});
     }},
    {"horn",
     [] {
         // Two players sit at -0.25 and 0.25, and each gets 1 / sqrt(2), about 0.71, of the gain.
         return Hold({.Colour = {2.3, 0.8, 1.0, 0.25, {{340, 220, 1.0}, {750, 350, 0.6}, {1500, 600, 0.4}}},
                      .Players = 2,
                      .Apart = 5,
                      .Width = 0.25,
                      .Attack = 0.07,
                      .Release = 0.14,
                      .VibratoHz = 4.6,
                      .VibratoCents = 4,
                      .VibratoAfter = 0.5,
                      .Breath = 0.006,
                      .Chiff = 0.05,
                      .Gain = 1.0});
     }},
    {"fiddle",
     [] {
         // The longer glide lets a slide be heard: of two semitones, about 74 cents are left after
         // 0.02 seconds, where the default of 0.006 leaves about 7.
         return Hold({.Colour = {1.35, 0.85, 1.0, 0.2, Violin},
                      .Attack = 0.055,
                      .Release = 0.1,
                      .Glide = 0.02,
                      .VibratoHz = 5.6,
                      .VibratoCents = 16,
                      .VibratoAfter = 0.2,
                      .Breath = 0.012,
                      .BreathAt = 4,
                      .Chiff = 0.12,
                      .Gain = 0.6});
     }},
    {"cello",
     [] {
         return Hold({.Colour = {1.5, 0.95, 1.0, 0.2, Cello},
                      .Attack = 0.08,
                      .Release = 0.14,
                      .Glide = 0.02,
                      .VibratoHz = 5.0,
                      .VibratoCents = 13,
                      .VibratoAfter = 0.25,
                      .Breath = 0.012,
                      .BreathAt = 5,
                      .Chiff = 0.1,
                      .Gain = 0.8});
     }},
    {"strings",
     [] {
         // The slow attack is cut to half the note's length, so a note of 0.4 seconds takes at
         // most 0.2 to rise. Chiff stays at 0, which skips the starting noise altogether.
         return Hold({.Colour = {1.7, 1.05, 1.0, 0.22, Violin},
                      .Players = 5,
                      .Apart = 11,
                      .Width = 0.75,
                      .Attack = 0.28,
                      .Release = 0.45,
                      .VibratoHz = 5.3,
                      .VibratoCents = 9,
                      .VibratoAfter = 0.3,
                      .Breath = 0.01,
                      .BreathAt = 4,
                      .Gain = 0.75});
     }},
    {"staccato",
     [] {
         // A depth of 0 cents switches off both the vibrato and the slight swell in loudness that
         // goes with it, so its speed and delay have no effect. The strong chiff and short attack
         // give the note its bite.
         return Hold({.Colour = {1.4, 0.9, 1.0, 0.22, Cello},
                      .Players = 3,
                      .Apart = 9,
                      .Width = 0.5,
                      .Attack = 0.018,
                      .Release = 0.11,
                      .VibratoCents = 0,
                      .Breath = 0.015,
                      .BreathAt = 5,
                      .Chiff = 0.35,
                      .Gain = 0.9});
     }},
    {"basses",
     [] {
         // The notes are low, so the noise sits at a high multiple: for a note of 82 Hz it is near
         // 660 Hz.
         return Hold({.Colour = {1.6, 1.05, 1.0, 0.25, Cello},
                      .Players = 2,
                      .Apart = 6,
                      .Width = 0.2,
                      .Attack = 0.11,
                      .Release = 0.2,
                      .VibratoCents = 5,
                      .Breath = 0.01,
                      .BreathAt = 8,
                      .Chiff = 0.06,
                      .Gain = 1.0});
     }},
    {"choir",
     [] {
         // Six seats leave nobody in the middle: the innermost two are at -0.16 and 0.16. Each
         // singer gets 0.8 / sqrt(6), about 0.33.
         return Hold({.Colour = {1.5, 1.1, 1.0, 0.06, Ah},
                      .Players = 6,
                      .Apart = 14,
                      .Width = 0.8,
                      .Attack = 0.3,
                      .Release = 0.5,
                      .VibratoHz = 5.0,
                      .VibratoCents = 16,
                      .VibratoAfter = 0.15,
                      .Breath = 0.015,
                      .BreathAt = 5,
                      .Gain = 0.8});
     }},
    {"harp",
     [] {
         // A note of 110 Hz rings for about 5.7 seconds. Much lower ones would ring longer, but
         // Pluck cuts them at 6.
         return Strings({.Ring = 4.2,
                         .Dull = 0.3,
                         .Place = 0.38,
                         .Finger = 3600,
                         .Body = {{190, 130, 3}, {420, 300, 2}},
                         .Width = 0.45,
                         .Gain = 0.9});
     }},
    {"lute",
     [] {
         return Strings({.Ring = 2.4,
                         .Dull = 0.2,
                         .Place = 0.17,
                         .Finger = 5200,
                         .Body = {{130, 70, 4}, {260, 130, 4}, {620, 300, 3}},
                         .Width = 0.12,
                         .Gain = 0.8});
     }},
    {"dulcimer",
     [] {
         // The small Dull keeps high frequencies ringing, and the high Finger lets them in at the
         // start: 9000 Hz at full force, 5625 at half.
         return Strings({.Ring = 3.0,
                         .Dull = 0.08,
                         .Place = 0.12,
                         .Finger = 9000,
                         .Body = {{350, 200, 3}, {1900, 900, 2}},
                         .Width = 0.35,
                         .Gain = 0.55});
     }},
    {"pizzicato",
     [] {
         // The notes are not damped; they are short because the ring itself is.
         return Strings({.Ring = 0.9,
                         .Dull = 0.34,
                         .Place = 0.27,
                         .Finger = 2600,
                         .Body = {{100, 50, 5}, {215, 100, 5}, {450, 250, 3}},
                         .Width = 0.15,
                         .Gain = 1.2});
     }},
    {"bass",
     [] {
         // Damped makes the written length count, unlike for the other plucked instruments here.
         // Width 0 keeps each pitch in the middle.
         return Strings({.Ring = 2.2,
                         .Dull = 0.3,
                         .Place = 0.25,
                         .Finger = 1800,
                         .Body = {{95, 60, 4}, {200, 120, 3}},
                         .Damped = true,
                         .Width = 0.0,
                         .Gain = 1.2});
     }},
    {"chime",
     [] {
         // The ring is fixed at 2.6 seconds; like the other struck instruments, this one ignores
         // the length of the stroke.
         return Strike(1.5, [](const Stroke& s, Chance&) { return Glass(PitchToHz(s.Pitch), 2.6, s.Force); });
     }},
    {"bell",
     [] {
         return Strike(1.5, [](const Stroke& s, Chance&) {
             // Bell uses force to weaken the higher partials, while the lowest keep a fixed level.
             // Without the scaling below, a soft stroke would be duller but nearly as loud. At
             // force 0.5 the main partial drops from 0.30 to 0.15.
             Samples bell = Bell(PitchToHz(s.Pitch), 5.5, s.Force);
             for (float& x : bell) x = float(x * s.Force);
             return bell;
         });
     }},
    {"taiko",
     [] {
         // The numbers are the ring in seconds and the frequency of the stick's click. The frame
         // drum below rings half as long and clicks higher.
         return Strike(1.1, [](const Stroke& s, Chance& chance) {
             return Drum(PitchToHz(s.Pitch), 1.1, 900, s.Force, chance);
         });
     }},
    {"framedrum",
     [] {
         return Strike(0.9, [](const Stroke& s, Chance& chance) {
             return Drum(PitchToHz(s.Pitch), 0.55, 2200, s.Force, chance);
         });
     }},
    {"rim",
     [] {
         return Strike(4, [](const Stroke& s, Chance& chance) {
             // 19 semitones up is almost exactly three times the frequency, and a ring of 0.12
             // seconds leaves little more than a knock.
             return Drum(PitchToHz(s.Pitch + 19), 0.12, 3800, s.Force, chance);
         });
     }},
    {"shaker",
     [] {
         // The pitch of the stroke is ignored. The cymbal uses the same noise, only lower and with
         // 2.6 seconds instead of 0.11.
         return Strike(5,
                       [](const Stroke& s, Chance& chance) { return Shaker(6800, 0.11, s.Force, chance); });
     }},
    {"cymbal",
     [] {
         return Strike(2.5,
                       [](const Stroke& s, Chance& chance) { return Shaker(5200, 2.6, s.Force, chance); });
     }},
};

}  // namespace

// Pitch 69 is 440 Hz and 12 steps double it, so 57 gives 220. Fractions are allowed; Held uses
// them to detune its players.
double PitchToHz(double pitch) { return 440 * std::exp2((pitch - 69) / 12); }

std::unique_ptr<Instrument> FindInstrument(const std::string& name) {
    const auto player = Players.find(name);
    // An unknown name stops here, so callers never receive a null pointer.
    if (player == Players.end()) throw std::runtime_error("nobody plays \"" + name + "\"");
    return player->second();
}

}  // namespace sound
