#pragma once

#include <string>
#include <vector>

namespace sound {

// A harmony from its name: "Dm", "Bb", "C/E", "Gsus4", "Fmaj7".
struct Chord {
    std::string Name{};
    // Pitch classes, 0 is C; the root first.
    std::vector<int> Tones{};
    int Bass = 0;
    double Beat = 0;
    double Beats = 0;

    bool Has(int pitch) const;
};

Chord ReadChord(const std::string& name);

// "f#4" is 66, "c4" is 60. Throws if the name is no pitch.
int ReadPitch(const std::string& name);

// The pitch classes of a key such as "d" "dorian".
std::vector<int> ReadScale(const std::string& root, const std::string& mode);

}  // namespace sound
