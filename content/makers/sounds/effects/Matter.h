#pragma once

#include "sounds/kit/Audio.h"
#include "sounds/kit/Chance.h"

#include <initializer_list>

// Building blocks of short sounds. `force` is 0 to 1, lengths are seconds.
namespace sound {

Samples Wood(double hz, double ring, double force, Chance& chance);
Samples Metal(double hz, double ring, double force, Chance& chance);
Samples Coin(Chance& chance);
// A dull stroke on something that gives way.
Samples Thud(double hz, double ring, double force, Chance& chance);
// Noise around the frequency `hz`. The noise starts at full strength and dies away.
Samples Puff(double hz, double sharpness, double length, double force, Chance& chance);
// A swing through air: noise that slides from the frequency `from` by way of `over` to `to`, and is loudest
// at `peak`, a share of its length.
Samples Whoosh(double length, double from, double over, double to, double peak, Chance& chance);
Samples Paper(double length, double force, Chance& chance);
// `count` short snaps, as of breaking twigs: fewer and softer towards the end.
Samples Crackle(double length, int count, double low, double high, Chance& chance);
// Bubbles and wet flesh.
Samples Wet(double length, double hz, int count, Chance& chance);
// The two resonances in Hz by which the ear tells one vowel from another.
struct Vowel {
    double First = 620, Second = 1150;
};
namespace vowel {
constexpr Vowel Ah{800, 1250}, Oh{430, 800}, Eh{520, 1900};
}
// A cry that slides from one pitch in Hz to another; `rough` is 0 for a human, 1 for a beast.
Samples Throat(double length, double from, double to, double rough, Chance& chance, Vowel mouth = {});
// Low rolling noise.
Samples Rumble(double length, double hz, Chance& chance);

// Notes one after the other, `apart` seconds between them: glass, or a plucked string.
Samples Chimes(std::initializer_list<int> pitches, double apart, double ring, double force);
Samples Plucks(std::initializer_list<int> pitches, double apart, double force, Chance& chance);

// Adds the echo of a small room; `wet` is its share.
Samples InRoom(const Samples& dry, double ring, double wet);
// A loop whose end rings on into its start.
Samples Looped(const Samples& sound, double length);

}  // namespace sound
