/*
 * Renders the sounds that belong to places: a bell, a clapping crowd and a water wheel. The crowd
 * and the wheel are built from many small layers set on a timeline. The wheel is folded into a
 * loop of one turn, and its entry carries the extra `true`.
 */
#include "sounds/effects/Effect.h"
#include "sounds/effects/Matter.h"
#include "sounds/instruments/Struck.h"

#include <cmath>

namespace sound {

namespace {

// One clap; each has its own pitch.
Samples Clap(Chance& c) {
    const double hz = c.Between(700, 1700);
    Samples s = Puff(hz, 1.2, 0.012, 1, c);
    Mix(s, Puff(hz * 1.6, 0.8, 0.02, 0.5, c), c.Between(0.002, 0.006));
    return s;
}

// 26 people begin to clap within half a second, and stop one after the other. Three cheer.
Samples Applause(Chance& c) {
    constexpr double Length = 3;
    Samples s;
    for (int person = 0; person < 26; ++person) {
        // The square root favours late stops: they range from 1.35 to 3 s, with the median near
        // 2.5.
        const double stops = Length * (0.45 + 0.55 * std::sqrt(c.Between(0, 1))),
                     every = c.Between(0.15, 0.24), near = c.Between(0.15, 0.7);
        // Claps keep full strength until 0.4 s before the person stops, then weaken towards a
        // fifth.
        for (double at = c.Between(0, 0.5); at < stops; at += every * c.Between(0.94, 1.06))
            Mix(s, Clap(c), at, near * std::min(1.0, (stops - at) * 2 + 0.2));
    }
    for (const double at : {0.4, 0.9, 1.5})
        Mix(s, Throat(0.6, c.Between(210, 290), c.Between(330, 420), 0.1, c), at, 0.3);
    return InRoom(s, 1.3, 0.35);
}

// Four paddles dip into the water while the axle creaks once.
Samples Wheel(Chance& c) {
    constexpr double Turn = 5.6;
    Samples s;
    for (int paddle = 0; paddle < 4; ++paddle) {
        const double at = paddle * Turn / 4;
        Mix(s, Wet(0.9, 260, 14, c), at, 0.5);
        Mix(s, Whoosh(1.3, 300, 900, 420, 0.35, c), at, 0.7);
        Mix(s, Wood(120, 0.2, 0.4, c), at + 0.15, 0.4);
    }
    // The creak climbs from 310 to 427 Hz between the second and third paddle.
    for (int i = 0; i < 14; ++i) Mix(s, Wood(310 + 9 * i, 0.05, 0.3, c), 1.9 + 0.045 * i, 0.09);
    // Paddles come every 1.4 s; the last, at 4.2 s, keeps that beat across the seam.
    return Looped(s, Turn);
}

}  // namespace

std::vector<Effect> PlaceEffects() {
    using namespace level;
    return {
        {"bell", Spell,
         [](Chance& c) {
             Samples s = Bell(196, 4.5, 0.8);
             Mix(s, Metal(392, 0.3, 0.5, c), 0, 0.12);
             Mix(s, Bell(196, 4.5, 0.7), 1.3, 0.85);
             return InRoom(s, 2, 0.3);
         }},
        {"applause", Voice, Applause},
        {"wheel", Loop, Wheel, true},
    };
}

}  // namespace sound
