#pragma once

#include "sounds/music/Chord.h"

namespace sound {

// Spells each harmony as `tones` pitches between `low` and `high`, lowest first. Avoids large steps, and
// voices in parallel fifths or octaves. A harmony loses tones only if it has more than `tones`.
std::vector<std::vector<int>> SpellChords(const std::vector<Chord>& chords, int low, int high, int tones);

// The bass of the harmony, in the octave above `low`.
int BassOf(const Chord& chord, int low);

}  // namespace sound
