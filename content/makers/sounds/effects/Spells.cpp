/*
 * Builds spell sounds by layering short synthesised pieces. An effect is a name, a kind and a
 * function that renders its samples when called with a random source. These functions start from
 * one layer and mix others over it, taking flames, ice, sparks or voices from the helpers above
 * the table. Where an effect uses InRoom, it does so as the last step, so that its layers share
 * one room. The loops go through Bed instead. Random draws come from the Chance that is passed in,
 * so its state decides how a rendering turns out.
 */
#include "sounds/effects/Effect.h"
#include "sounds/effects/Matter.h"
#include "sounds/kit/Filter.h"

#include <algorithm>
#include <cmath>

namespace sound {

namespace {

// Force scales the rumble alone: 0.5 mixes it at 0.45 and 1 at 0.9, while whoosh and crackle keep
// their levels.
Samples Flames(double length, double force, Chance& c) {
    Samples s = Whoosh(length, 220, 900, 350, 0.3, c);
    Mix(s, Rumble(length, 140, c), 0, 0.9 * force);
    // The count follows the length, so longer flames crackle as densely as short ones: 0.75
    // seconds give 33 sparks, 0.8 give 36.
    const int sparks = int(length * 45);
    Mix(s, Crackle(length, sparks, 900, 4000, c), 0.05, 0.35);
    return s;
}

// A spark that jumps: noise switched on and off by chance.
Samples Zap(double length, Chance& c) {
    Samples s(SamplesIn(length));
    double level = 0, aim = 0;
    for (size_t i = 0; i < s.size(); ++i) {
        // Every 90 samples a new target is drawn: in 45 of 100 cases a loud one, else a faint 0.03
        // that keeps the gaps from being silent. The draw at i = 0 sets the first target before it
        // is used.
        if (i % 90 == 0) aim = c.Between(0, 1) < 0.45 ? c.Between(0.4, 1) : 0.03;
        // The level closes 6% of the gap per sample, so a jump is nearly complete within its 90
        // samples but does not click.
        level += 0.06 * (aim - level);
        // The power of 1.5 fades the spark towards zero at its end; halfway through, about 0.35 of
        // the level is left.
        s[i] = float(c.Noise() * level * std::pow(1 - double(i) / double(s.size()), 1.5));
    }
    HighPass(s, 900);
    LowPass(s, 6500);
    // A second low-pass on top of the first makes the highest frequencies fall off more steeply.
    LowPass(s, 9000);
    return s;
}

// Scatters single chimes of one of two pitches at random places within the length. A chime that
// starts late rings on past it. The crackle gets two sparks per chime, so a count of 9 gives 18.
Samples Ice(int count, double length, Chance& c) {
    Samples s;
    for (int i = 0; i < count; ++i)
        Mix(s, Chimes({c.Between(0, 1) < 0.5 ? 93 : 98}, 0, 0.35, 0.5), length * c.Between(0, 1),
            c.Between(0.2, 0.6));
    Mix(s, Crackle(length, count * 2, 2200, 5500, c), 0, 0.5);
    return s;
}

// Each voice gets the same frequency twice and so holds its tone, where the unholy effects pass
// Throat two different ones.
Samples Choir(std::initializer_list<double> tones, double length, Chance& c) {
    Samples s;
    for (const double hz : tones) Mix(s, Throat(length, hz, hz, 0, c), 0, 0.5);
    return s;
}

// A loop made of overlapping pieces.
Samples Bed(double length, int pieces, const std::function<Samples(Chance&)>& piece, Chance& c) {
    // Pieces start length / pieces apart. With 0.8 seconds and 8 pieces of 0.4 seconds, one starts
    // every 0.1 seconds and about four sound at once. The last ends near 1.1 seconds, so Looped
    // receives more than the length it is given. The function is called anew for each piece, which
    // makes the pieces differ.
    Samples s;
    for (int i = 0; i < pieces; ++i) Mix(s, piece(c), length * i / pieces, 1);
    return Looped(s, length);
}

}  // namespace

std::vector<Effect> SpellEffects() {
    using namespace level;
    // Nothing is rendered while the table is built. The entries of kind Loop also carry a final
    // true, which the others leave at its default.
    return {
        {"cast_fire", Spell, [](Chance& c) { return InRoom(Flames(0.75, 0.5, c), 0.5, 0.2); }},
        {"impact_fire", Spell,
         [](Chance& c) {
             // The flames are mixed at 1.3, so their rumble ends up at 0.9 * 1.3 = 1.17 against
             // the thud.
             Samples s = Thud(72, 0.3, 1, c);
             Mix(s, Flames(0.8, 1, c), 0, 1.3);
             return InRoom(s, 0.5, 0.2);
         }},
        {"cast_ice", Spell,
         [](Chance& c) {
             Samples s = Whoosh(0.6, 1500, 3800, 5000, 0.6, c);
             Mix(s, Ice(9, 0.5, c), 0.05);
             return InRoom(s, 0.7, 0.3);
         }},
        {"impact_ice", Spell,
         [](Chance& c) {
             Samples s = Thud(140, 0.14, 1, c);
             Mix(s, Ice(14, 0.35, c));
             Mix(s, Crackle(0.18, 26, 1300, 4500, c));
             return InRoom(s, 0.6, 0.25);
         }},
        {"cast_storm", Spell,
         [](Chance& c) {
             Samples s = Whoosh(0.5, 350, 1400, 2600, 0.85, c);
             Mix(s, Zap(0.45, c), 0.05, 0.5);
             return s;
         }},
        {"impact_storm", Spell,
         [](Chance& c) {
             Samples s = Zap(0.3, c);
             Mix(s, Puff(2200, 0.5, 0.07, 2, c));
             Mix(s, Thud(55, 0.4, 1, c), 0.01);
             Mix(s, Rumble(1.1, 95, c), 0.05, 1.3);
             return s;
         }},
        {"cast_holy", Spell,
         [](Chance& c) {
             // The frequencies stand as 2 : 3 : 4, which is a root, its fifth and its octave.
             Samples s = Choir({196, 294, 392}, 0.9, c);
             Mix(s, Chimes({79, 86, 91}, 0.08, 1.1, 0.5), 0.1, 0.9);
             return InRoom(s, 1.0, 0.4);
         }},
        {"impact_holy", Spell,
         [](Chance& c) {
             Samples s = Chimes({67, 74, 79, 86}, 0.012, 1.2, 0.8);
             Mix(s, Thud(98, 0.3, 0.8, c));
             Mix(s, Puff(4500, 0.6, 0.12, 0.5, c));
             return InRoom(s, 0.9, 0.35);
         }},
        {"cast_unholy", Spell,
         [](Chance& c) {
             // Both voices fall by about a quarter, 66 to 49 and 93 to 70, so the interval between
             // them stays nearly the same.
             Samples s = Throat(0.9, 66, 49, 1, c);
             Mix(s, Throat(0.9, 93, 70, 0.8, c), 0.05, 0.7);
             Mix(s, Whoosh(0.85, 1600, 500, 180, 0.4, c), 0, 0.6);
             return InRoom(s, 1.0, 0.4);
         }},
        {"impact_unholy", Spell,
         [](Chance& c) {
             Samples s = Thud(50, 0.45, 1, c);
             Mix(s, Throat(0.6, 110, 45, 1, c), 0, 1.1);
             Mix(s, Wet(0.3, 200, 8, c), 0.05, 0.5);
             return InRoom(s, 0.8, 0.3);
         }},
        {"impact_acid", Spell,
         [](Chance& c) {
             Samples s = Wet(0.4, 480, 16, c);
             Mix(s, Puff(3800, 1.4, 0.5, 0.4, c), 0.04);
             return s;
         }},
        {"heal", Spell,
         [](Chance& c) {
             Samples s = Plucks({67, 71, 74, 79}, 0.07, 0.6, c);
             Mix(s, Chimes({79, 83, 86, 91}, 0.07, 1.0, 0.45), 0.03, 0.8);
             Mix(s, Whoosh(0.7, 600, 1500, 2400, 0.6, c), 0, 0.35);
             return InRoom(s, 0.9, 0.35);
         }},
        {"strengthen", Spell,
         [](Chance& c) {
             Samples s = Thud(82, 0.25, 0.8, c);
             Mix(s, Plucks({55, 62, 67}, 0.06, 0.8, c), 0.02);
             Mix(s, Whoosh(0.5, 300, 1100, 1900, 0.75, c), 0, 0.6);
             return s;
         }},
        {"weaken", Spell,
         [](Chance& c) {
             // The pitches fall here, where those of strengthen rise.
             Samples s = Plucks({67, 61, 55}, 0.08, 0.7, c);
             Mix(s, Whoosh(0.6, 1600, 600, 160, 0.25, c), 0, 0.7);
             return InRoom(s, 0.6, 0.25);
         }},
        {"shield", Spell,
         [](Chance& c) {
             Samples s = Metal(330, 0.7, 0.4, c);
             Mix(s, Whoosh(0.35, 300, 1400, 900, 0.7, c), 0, 0.8);
             Mix(s, Thud(110, 0.2, 0.8, c));
             return s;
         }},
        {"teleport", Spell,
         [](Chance& c) {
             Samples s = Whoosh(0.4, 300, 3500, 4800, 0.92, c);
             // The second whoosh starts 0.02 seconds after the 0.4 seconds of the first, so the
             // two hardly touch.
             Mix(s, Whoosh(0.4, 4200, 1800, 350, 0.1, c), 0.42);
             Mix(s, Chimes({86, 79}, 0.42, 0.7, 0.5), 0.05, 0.6);
             return s;
         }},
        {"summon", Spell,
         [](Chance& c) {
             Samples s = Rumble(0.9, 85, c);
             Mix(s, Whoosh(0.7, 120, 700, 1400, 0.9, c));
             // The thud lands shortly before the 0.7 seconds of the whoosh are over, so no gap
             // opens between them.
             Mix(s, Thud(60, 0.4, 1, c), 0.63);
             return InRoom(s, 0.8, 0.3);
         }},
        {"thunder_1", Spell,
         [](Chance& c) {
             Samples s = Zap(0.2, c);
             Mix(s, Rumble(3.2, 80, c), 0.06, 1.6);
             Mix(s, Rumble(2.2, 130, c), 0.3);
             return s;
         }},
        {"thunder_2", Spell,
         [](Chance& c) {
             Samples s = Rumble(3.6, 70, c);
             Mix(s, Rumble(2.4, 100, c), 0.8, 0.8);
             return s;
         }},
        {"fly_arrow", Loop,
         [](Chance& c) {
             return Bed(
                 0.8, 8, [](Chance& d) { return Whoosh(0.4, 1900, 2300, 1900, 0.5, d); }, c);
         },
         true},
        {"fly_fire", Loop,
         [](Chance& c) {
             return Bed(
                 1.6, 8,
                 [](Chance& d) {
                     Samples s = Whoosh(0.8, 350, 650, 350, 0.5, d);
                     Mix(s, Crackle(0.7, 14, 900, 3500, d), 0, 0.2);
                     return s;
                 },
                 c);
         },
         true},
        {"fly_magic", Loop,
         [](Chance& c) {
             return Bed(
                 1.6, 8,
                 [](Chance& d) {
                     // The whoosh begins and ends on the same figure, 900, so that overlapping
                     // pieces blend evenly. The chime's pitch is drawn per piece, so one loop
                     // mixes both pitches.
                     Samples s = Whoosh(0.8, 900, 1500, 900, 0.5, d);
                     Mix(s, Chimes({d.Between(0, 1) < 0.5 ? 74 : 81}, 0, 0.9, 0.2), 0.1, 0.5);
                     return s;
                 },
                 c);
         },
         true},
        {"burning", Loop,
         [](Chance& c) {
             return Bed(
                 6, 24,
                 [](Chance& d) {
                     // Random offsets and a random middle frequency hide the regular start of a
                     // piece every 0.25 seconds. The offsets are small enough that the 1.2 seconds
                     // of rumble remain the longest layer.
                     Samples s = Rumble(1.2, 150, d);
                     Mix(s, Whoosh(0.9, 250, d.Between(400, 800), 260, 0.5, d), d.Between(0, 0.2), 0.3);
                     Mix(s, Crackle(0.5, 8, 900, 4200, d), d.Between(0, 0.3), 0.3);
                     return s;
                 },
                 c);
         },
         true},
    };
}

}  // namespace sound
