#pragma once

#include "sounds/music/Score.h"

#include <map>

namespace sound {

// How an instrument follows the harmony when it has no written notes.
struct Figure {
    // "holds", "bass", "plays" or "beats"; empty if the voice has written notes or rests.
    std::string Kind{};
    std::vector<std::vector<std::string>> Bars{};
    double From = 0.5;
    double To = 0.5;
};

// A dynamic: how loud a part is from this beat on; if it grows, its level moves to that of the next mark.
struct Mark {
    double Beat = 0;
    double Level = 0.5;
    bool Grows = false;
};

struct Part {
    std::vector<Note> Notes{};
    std::vector<Mark> Marks{};
    double Beats = 0;
    Figure Follows{};

    double LevelAt(double beat) const;
};

struct Section {
    double Beats = 0;
    std::vector<Chord> Chords{};
    std::map<std::string, Part> Parts{};
};

// Puts the sections one behind the other and writes out what follows the harmony.
void Arrange(Score& score, const std::map<std::string, Section>& sections,
             const std::vector<std::string>& order);

}  // namespace sound
