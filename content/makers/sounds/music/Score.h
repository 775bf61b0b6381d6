#pragma once

#include "sounds/music/Chord.h"

#include <string>
#include <vector>

namespace sound {

struct Note {
    double Beat = 0;
    double Beats = 1;
    int Pitch = 60;
    double Force = 0.5;
    // The pitch of a quick note before this one; 0 for none.
    int Grace = 0;
};

struct Voice {
    std::string Name{};
    std::string Instrument{};
    double Gain = 0;
    double Pan = 0;
    // How much of the voice goes into the room's echo, 0 to 1.
    double Room = 0.25;
    // Its range when it follows the harmony, and how many tones it plays besides the bass.
    int Low = 48;
    int High = 72;
    int Tones = 3;
    // Seconds by which its notes come early or late.
    double Loose = 0.008;
    // True: the voice runs in parallel with others on purpose, and FindFaults does not report it.
    bool Doubles = false;
    // Written note by note, so the rules of voice leading hold for it.
    bool Written = false;
    std::vector<Note> Notes{};
};

struct Score {
    std::string Name{};
    double Tempo = 100;
    double Meter = 4;
    std::vector<int> Scale{};
    double Ring = 2.2;
    bool Loop = true;
    // In LUFS.
    double Loudness = -16;
    unsigned Seed = 1;
    double Beats = 0;
    // Beats at which sections end: the music slows down in the bar before.
    std::vector<double> Ends{};
    std::vector<Chord> Chords{};
    std::vector<Voice> Voices{};

    const Chord& ChordAt(double beat) const;
};

// Reads a score as scores/README.md describes it. If a line is wrong, throws with the score's name and the
// line's number.
Score ReadScore(const std::string& name, const std::string& text);

// What breaks the rules, such as wrong notes, leaps out of a dissonance, and voices that run in parallel.
std::vector<std::string> FindFaults(const Score& score);

}  // namespace sound
