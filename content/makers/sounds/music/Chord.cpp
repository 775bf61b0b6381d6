/*
 * Turns the names of chords, notes and keys into numbers. ReadClass reads the letter and its
 * accidental for all three readers and moves a position on, so that each reader can go on with the
 * rest of the name. Names that cannot be read throw with the name in the message.
 */
#include "sounds/music/Chord.h"

#include <algorithm>
#include <cctype>
#include <map>
#include <stdexcept>

namespace sound {

namespace {

// The pitch class at the start of a name; `at` moves behind it.
int ReadClass(const std::string& name, size_t& at) {
    static const std::map<char, int> letters{{'c', 0}, {'d', 2}, {'e', 4}, {'f', 5},
                                             {'g', 7}, {'a', 9}, {'b', 11}};
    const auto letter = at < name.size() ? letters.find(char(std::tolower(name[at]))) : letters.end();
    if (letter == letters.end()) throw std::runtime_error("no note: \"" + name + "\"");
    int tone = letter->second;
    ++at;
    if (at < name.size() && name[at] == '#') ++tone, ++at;
    if (at < name.size() && name[at] == 'b') --tone, ++at;
    // Not wrapped to 0 to 11: "cb" gives -1 and "b#" gives 12. ReadPitch needs that, so that "cb4"
    // is 59 and "b#3" is 60; the other callers wrap it themselves.
    return tone;
}

}  // namespace

bool Chord::Has(int pitch) const {
    return std::count(Tones.begin(), Tones.end(), pitch % 12) || pitch % 12 == Bass;
}

Chord ReadChord(const std::string& name) {
    static const std::map<std::string, std::vector<int>> kinds{
        {"", {0, 4, 7}},       {"m", {0, 3, 7}},        {"7", {0, 4, 7, 10}},    {"m7", {0, 3, 7, 10}},
        {"5", {0, 7}},         {"maj7", {0, 4, 7, 11}}, {"sus4", {0, 5, 7}},     {"sus2", {0, 2, 7}},
        {"dim", {0, 3, 6}},    {"add9", {0, 4, 7, 2}},  {"madd9", {0, 3, 7, 2}}, {"m6", {0, 3, 7, 9}},
        {"dim7", {0, 3, 6, 9}}};
    size_t at = 0;
    const int root = (ReadClass(name, at) + 12) % 12;
    const size_t slash = name.find('/');
    const auto kind = kinds.find(name.substr(at, slash == std::string::npos ? slash : slash - at));
    if (kind == kinds.end()) throw std::runtime_error("no harmony: \"" + name + "\"");
    // "Bbmaj7/D" has root 10 and kind "maj7", which gives the tones 10, 2, 5, 9; the name behind
    // the slash then replaces the bass with 2.
    Chord chord{name, {}, root};
    for (const int step : kind->second) chord.Tones.push_back((root + step) % 12);
    if (slash != std::string::npos) chord.Bass = (ReadClass(name, at = slash + 1) + 12) % 12;
    return chord;
}

int ReadPitch(const std::string& name) {
    size_t at = 0;
    const int tone = ReadClass(name, at);
    if (at + 1 != name.size() || !std::isdigit(name[at]))
        throw std::runtime_error("no note: \"" + name + "\"");
    return tone + 12 * (name[at] - '0' + 1);
}

std::vector<int> ReadScale(const std::string& root, const std::string& mode) {
    static const std::vector<std::string> modes{"major",  "dorian",     "phrygian",
                                                "lydian", "mixolydian", "minor"};
    static const int steps[] = {0, 2, 4, 5, 7, 9, 11};
    const auto place = std::find(modes.begin(), modes.end(), mode);
    if (place == modes.end()) throw std::runtime_error("no mode: \"" + mode + "\"");
    // Each mode is the major scale begun on another degree, so the order of `modes` must match
    // `steps`. For "e" "minor" this is 9, and the result is 7, 9, 11, 0, 2, 4, 6: the right tones,
    // but not starting at the root.
    const int first = steps[place - modes.begin()];
    size_t at = 0;
    const int tone = ReadClass(root, at);
    std::vector<int> scale;
    for (const int step : steps) scale.push_back((tone + step - first + 24) % 12);
    return scale;
}

}  // namespace sound
