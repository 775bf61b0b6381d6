#pragma once

#include "sounds/music/Chord.h"

namespace sound {

// Spells each harmony as tones between `low` and `high`, lowest first, so that every voice moves little and
// no two run in parallel fifths or octaves. Each tone of a harmony is there unless it has more than `tones`.
std::vector<std::vector<int>> SpellChords(const std::vector<Chord>& chords, int low, int high, int tones);

// The bass of each harmony, in the octave above `low`.
int BassOf(const Chord& chord, int low);

}  // namespace sound
