/*
 * Reads the text of a score line by line into settings, voices and named sections, then has
 * Arrange join the sections into one piece. Lines act at once, so their order matters: the meter
 * must stand before the bars measured by it, a voice before its parts, and a section before its
 * chords and parts. Within a section, a part is either written out in bars or follows the harmony
 * by a figure. Errors thrown while reading gain the score's name and the line number.
 */
#include "sounds/music/Section.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <sstream>
#include <stdexcept>

namespace sound {

namespace {

// How loud each dynamic is. LevelAt uses the value of "mf" for a part without marks.
const std::map<std::string, double> Dynamics{{"pp", 0.26}, {"p", 0.36},  {"mp", 0.47}, {"mf", 0.59},
                                             {"f", 0.73},  {"ff", 0.88}, {"fff", 1.0}};

std::vector<std::string> Words(const std::string& text) {
    std::istringstream in(text);
    std::vector<std::string> words;
    for (std::string word; in >> word;) words.push_back(word);
    return words;
}

class Reader {
  public:
    Reader(const std::string& name, const std::string& text) : _text(text) { _score.Name = name; }

    Score Read() {
        std::istringstream in(_text);
        int number = 0;
        try {
            for (std::string line; std::getline(in, line);) {
                ++number;
                line = line.substr(0, line.find("# "));
                // Also skips a line that holds nothing but "#", which has no space behind it to be
                // cut by.
                if (line.find_first_not_of(" \t#") != std::string::npos) ReadLine(line);
            }
        } catch (const std::exception& error) {
            throw std::runtime_error(_score.Name + ".score:" + std::to_string(number) + ": " + error.what());
        }
        // Waits until the whole text is read, since "play" may name sections that come later. Its
        // errors carry the score's name but no line number.
        Arrange(_score, _sections, _order);
        return std::move(_score);
    }

  private:
    void ReadLine(const std::string& line) {
        // Only the words before the first bar line are split here; the bars themselves stay in
        // `line` for ReadChords and ReadPart.
        const std::vector<std::string> words = Words(line.substr(0, line.find('|')));
        if (words.empty()) throw std::runtime_error("a line starts with what it is");
        const std::string& what = words[0];
        const auto word = [&](size_t n) {
            if (n >= words.size()) throw std::runtime_error("\"" + what + "\" wants more");
            return words[n];
        };
        if (what == "tempo")
            _score.Tempo = std::stod(word(1));
        else if (what == "meter")
            _score.Meter = std::stod(word(1));
        else if (what == "key")
            _score.Scale = ReadScale(word(1), word(2));
        else if (what == "seed")
            _score.Seed = unsigned(std::stoul(word(1)));
        else if (what == "room")
            _score.Ring = std::stod(word(1));
        else if (what == "once") {
            // Music that plays once is quieter than loops, since screens turn down only loops.
            _score.Loop = false;
            _score.Loudness = words.size() > 1 ? std::stod(words[1]) : -20;
        } else if (what == "voice")
            ReadVoice(words);
        else if (what == "section") {
            // The pointer stays valid while further sections are added, because a std::map does
            // not move its elements.
            _section = &_sections[word(1)];
            if (words.size() > 3 && words[2] == "like") *_section = _sections.at(words[3]);
            // From here on, the first line for the chords or for a voice replaces what "like"
            // copied, and later lines add to it. What the section does not mention stays as in the
            // copied one.
            _fresh.clear();
        } else if (what == "play")
            _order.assign(words.begin() + 1, words.end());
        else if (!_section)
            throw std::runtime_error("\"" + what + "\" stands before the first section");
        else if (what == "chords")
            ReadChords(line);
        else
            ReadPart(what, words, line);
    }

    void ReadVoice(const std::vector<std::string>& words) {
        Voice voice;
        voice.Name = words.at(1);
        voice.Instrument = words.at(2);
        for (size_t i = 3; i < words.size(); ++i) {
            const std::string& key = words[i];
            // The one key without a value, so it must be handled before the next word is taken as
            // one.
            if (key == "doubles") {
                voice.Doubles = true;
                continue;
            }
            const std::string& value = words.at(++i);
            if (key == "gain")
                voice.Gain = std::stod(value);
            else if (key == "pan")
                voice.Pan = std::stod(value);
            else if (key == "room")
                voice.Room = std::stod(value);
            else if (key == "low")
                voice.Low = ReadPitch(value);
            else if (key == "high")
                voice.High = ReadPitch(value);
            else if (key == "tones")
                voice.Tones = std::stoi(value);
            else if (key == "loose")
                voice.Loose = std::stod(value) / 1000;
            else
                throw std::runtime_error("a voice has no \"" + key + "\"");
        }
        // Perform seeds each voice by its place in this list, so a voice inserted in front changes
        // the seeds of those behind it.
        _score.Voices.push_back(voice);
    }

    static std::vector<std::string> Bars(const std::string& line) {
        std::vector<std::string> bars;
        std::istringstream in(line.substr(std::min(line.size(), line.find('|'))).substr(1));
        for (std::string bar; std::getline(in, bar, '|');)
            if (bar.find_first_not_of(" \t") != std::string::npos) bars.push_back(bar);
        // Runs forward, so "| C | % | % |" becomes C three times. The first bar of a line has
        // nothing before it to repeat.
        for (size_t i = 1; i < bars.size(); ++i)
            if (Words(bars[i])[0] == "%") bars[i] = bars[i - 1];
        return bars;
    }

    void ReadChords(const std::string& line) {
        // The length has to go back to 0 with the chords, or new ones would be placed behind the
        // copied ones that were removed.
        if (_fresh.insert({"chords", true}).second) _section->Chords.clear(), _section->Beats = 0;
        for (const std::string& bar : Bars(line)) {
            const std::vector<std::string> names = Words(bar);
            for (const std::string& name : names) {
                Chord chord = ReadChord(name);
                // Chords share their bar equally: in a meter of 4, "| C G |" puts C on beat 0 and
                // G on beat 2, each for 2 beats.
                chord.Beats = _score.Meter / double(names.size());
                chord.Beat = _section->Beats;
                _section->Beats += chord.Beats;
                _section->Chords.push_back(chord);
            }
        }
    }

    void ReadPart(const std::string& name, const std::vector<std::string>& words, const std::string& line) {
        // Arrange looks parts up by the names of voices, so a misspelt name would otherwise stay
        // silent without an error.
        if (std::none_of(_score.Voices.begin(), _score.Voices.end(),
                         [&](const Voice& v) { return v.Name == name; }))
            throw std::runtime_error("no voice \"" + name + "\"");
        Part& part = _section->Parts[name];
        if (_fresh.insert({name, true}).second) part = {};
        if (line.find('|') != std::string::npos) {
            for (const std::string& bar : Bars(line)) ReadBar(part, bar);
            return;
        }
        // The part was emptied above if this is its first line here, so "rests" silences a voice
        // copied with "like".
        if (words.size() > 1 && words[1] == "rests") return;
        Figure& figure = part.Follows;
        const std::string& dynamic = words.at(1);
        // "p<f" splits into p and f. Both signs are treated alike, as the two levels decide
        // whether it grows or fades; a dynamic without a sign stays level.
        const size_t grows = dynamic.find('<') != std::string::npos ? dynamic.find('<') : dynamic.find('>');
        figure.From = Dynamics.at(dynamic.substr(0, grows));
        figure.To = grows == std::string::npos ? figure.From : Dynamics.at(dynamic.substr(grows + 1));
        figure.Kind = words.at(2);
        // Starts with one empty bar, so that words have a bar to go into and Follow never divides
        // by zero bars. "/" opens the next one.
        figure.Bars = {{}};
        for (size_t i = 3; i < words.size(); ++i) {
            if (words[i] == "/")
                figure.Bars.emplace_back();
            else
                figure.Bars.back().push_back(words[i]);
        }
        // Follow takes a kind it does not know for "plays", so a wrong word has to be caught here.
        if (figure.Kind != "holds" && figure.Kind != "bass" && figure.Kind != "plays" &&
            figure.Kind != "beats")
            throw std::runtime_error("nobody \"" + figure.Kind + "\"");
    }

    // "d5:1.5" a note of 1.5 beats, "-:2" a rest, "_:2" holds the last note on, "c5/d5" with a grace note,
    // "'" short, "^" accented; "mf" a dynamic, "mf<" one that grows to the next.
    void ReadBar(Part& part, const std::string& bar) {
        const double start = part.Beats;
        for (std::string word : Words(bar)) {
            // Dynamics are tried before notes. They cannot be confused, since a pitch needs its
            // octave: "f" is loud, "f4" a note.
            const bool grows = word.back() == '<' || word.back() == '>';
            if (const auto dynamic = Dynamics.find(grows ? word.substr(0, word.size() - 1) : word);
                dynamic != Dynamics.end()) {
                part.Marks.push_back({part.Beats, dynamic->second, grows});
                continue;
            }
            Note note;
            note.Beat = part.Beats;
            const size_t colon = word.find(':');
            if (colon != std::string::npos) note.Beats = std::stod(word.substr(colon + 1));
            word = word.substr(0, colon);
            // Moves on by the full length before "'" halves the note, so a short note leaves a gap
            // and the next keeps its place.
            part.Beats += note.Beats;
            if (word == "-") continue;
            if (word == "_") {
                if (part.Notes.empty()) throw std::runtime_error("nothing to hold on");
                // The held note may have begun in an earlier bar, which is how notes are tied over
                // a bar line.
                part.Notes.back().Beats += note.Beats;
                continue;
            }
            double force = 1;
            // Signs are taken off from the end, so an accented short note is written "c5'^", not
            // the other way round.
            if (word.back() == '^') force = 1.22, word.pop_back();
            if (word.back() == '\'') note.Beats *= 0.5, word.pop_back();
            if (const size_t slash = word.find('/'); slash != std::string::npos) {
                note.Grace = ReadPitch(word.substr(0, slash));
                word = word.substr(slash + 1);
            }
            note.Pitch = ReadPitch(word);
            // Only the accent for now; Arrange multiplies it by the level of the marks.
            note.Force = force;
            part.Notes.push_back(note);
        }
        // Catches a miscounted bar where it stands. Twelve notes of 0.3333 beats add up to 3.9996
        // and still pass for 4.
        if (std::abs(part.Beats - start - _score.Meter) > 0.001)
            throw std::runtime_error("a bar of " + std::to_string(part.Beats - start) + " beats:" + bar);
    }

    const std::string& _text;
    Score _score{};
    std::map<std::string, Section> _sections{};
    std::vector<std::string> _order{};
    // Names already begun in the current section; only the keys matter, not the values.
    std::map<std::string, bool> _fresh{};
    Section* _section = nullptr;
};

}  // namespace

Score ReadScore(const std::string& name, const std::string& text) { return Reader(name, text).Read(); }

}  // namespace sound
