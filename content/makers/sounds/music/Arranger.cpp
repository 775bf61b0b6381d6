/*
 * Lays the sections of a piece end to end and turns what each voice does in them into notes
 * counted in beats from the start of the piece. Arrange first shifts chords and written notes into
 * place and remembers which voices follow the harmony; Follow then makes notes for those from the
 * finished list of chords. Written notes take their loudness from LevelAt, the others from their
 * figure. While sections are added, Score.Beats is the place where the next one starts.
 */
#include "sounds/music/Section.h"
#include "sounds/music/Voicing.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace sound {

namespace {

void Follow(const Score& score, Voice& voice, const Figure& figure, double start, double beats,
            const std::vector<std::vector<int>>& spelled) {
    // Loudness moves in a straight line across the span: from 0.36 to 0.88 over 16 beats, the
    // fourth beat after the start gets 0.49.
    const auto force = [&](double beat) {
        return figure.From + (figure.To - figure.From) * (beat - start) / beats;
    };
    if (figure.Kind == "holds" || figure.Kind == "bass") {
        // A voice that "holds" keeps a tone through the next chord if that chord has it too, and if the tone
        // has lasted less than two and a half bars. A "bass" plays a new note for each chord.
        std::map<int, size_t> held;
        for (size_t i = 0; i < score.Chords.size(); ++i) {
            const Chord& chord = score.Chords[i];
            // The span includes its start but not its end, so a chord on the border belongs to the
            // next section alone.
            if (chord.Beat < start - 0.001 || chord.Beat >= start + beats - 0.001) continue;
            std::vector<int> tones = spelled[i];
            if (figure.Kind == "bass") tones = {BassOf(chord, voice.Low)};
            std::map<int, size_t> now;
            for (const int pitch : tones) {
                const auto before = held.find(pitch);
                // The length is tested before the chord is added: with a meter of 4 the limit is
                // 10 beats, so a tone grows from 4 to 8 to 12 and is then struck anew.
                const bool longer = before != held.end() && figure.Kind == "holds" &&
                                    voice.Notes[before->second].Beats < 2.5 * score.Meter;
                if (longer) {
                    now[pitch] = before->second;
                    voice.Notes[before->second].Beats += chord.Beats;
                } else {
                    now[pitch] = voice.Notes.size();
                    voice.Notes.push_back({chord.Beat, chord.Beats, pitch, force(chord.Beat), 0});
                }
            }
            held = std::move(now);
        }
        return;
    }
    const int bars = int(std::lround(beats / score.Meter));
    for (int bar = 0; bar < bars; ++bar) {
        const std::vector<std::string>& slots = figure.Bars[size_t(bar) % figure.Bars.size()];
        // Slots share the bar equally: 8 of them in a meter of 4 lie half a beat apart, and each
        // note sounds for 0.35 beats.
        const double length = score.Meter / double(slots.size());
        for (size_t slot = 0; slot < slots.size(); ++slot) {
            const double beat = start + bar * score.Meter + double(slot) * length;
            const size_t chord = size_t(&score.ChordAt(beat) - score.Chords.data());
            for (const char c : slots[slot]) {
                if (c == '.') continue;
                Note note{beat, length * 0.7, voice.Low, force(beat), 0};
                if (figure.Kind == "beats") {
                    note.Force *= c == 'X' ? 1.2 : c == 'x' ? 0.9 : 0.55;
                } else if (c == '0') {
                    note.Pitch = BassOf(score.Chords[chord], voice.Low - 12);
                } else {
                    // Digits count the chord's tones from 1 and go on an octave higher: with three
                    // tones, '5' is the second tone plus 12, and '7' throws.
                    const int tones = int(spelled[chord].size()), place = c - '1';
                    if (place < 0 || place >= 2 * tones)
                        throw std::runtime_error(score.Name + ": " + voice.Name + " has no tone " + c);
                    note.Pitch = spelled[chord][size_t(place % tones)] + 12 * (place / tones);
                }
                voice.Notes.push_back(note);
            }
        }
    }
}

}  // namespace

double Part::LevelAt(double beat) const {
    for (size_t i = Marks.size(); i-- > 0;) {
        if (Marks[i].Beat > beat + 1e-6) continue;
        if (!Marks[i].Grows || i + 1 == Marks.size()) return Marks[i].Level;
        // The backward search has already passed the next mark as too late, so the divisor is
        // above zero.
        const double way = (beat - Marks[i].Beat) / (Marks[i + 1].Beat - Marks[i].Beat);
        return Marks[i].Level + (Marks[i + 1].Level - Marks[i].Level) * way;
    }
    return Marks.empty() ? 0.59 : Marks.front().Level;
}

const Chord& Score::ChordAt(double beat) const {
    // Throws if there are no chords. A beat before the first chord gets the first one.
    const Chord* last = &Chords.at(0);
    for (const Chord& chord : Chords)
        if (chord.Beat <= beat + 0.001) last = &chord;
    return *last;
}

void Arrange(Score& score, const std::map<std::string, Section>& sections,
             const std::vector<std::string>& order) {
    struct Span {
        size_t Voice;
        const Figure* Follows;
        double Beat, Beats;
    };
    std::vector<Span> spans;
    for (const std::string& name : order) {
        const auto found = sections.find(name);
        if (found == sections.end()) throw std::runtime_error(score.Name + ": no section " + name);
        const Section& section = found->second;
        // Works on copies, because a section keeps beats counted from its own start and may be
        // played several times.
        for (Chord chord : section.Chords) {
            chord.Beat += score.Beats;
            score.Chords.push_back(chord);
        }
        for (size_t i = 0; i < score.Voices.size(); ++i) {
            Voice& voice = score.Voices[i];
            const auto part = section.Parts.find(voice.Name);
            if (part == section.Parts.end()) continue;
            // A part that rests or only follows the harmony has 0 beats and fits any section; a
            // written one must fill it.
            if (part->second.Beats > 0 && std::abs(part->second.Beats - section.Beats) > 0.001)
                throw std::runtime_error(score.Name + ", section " + name + ": " + voice.Name + " has " +
                                         std::to_string(part->second.Beats) + " beats of " +
                                         std::to_string(section.Beats));
            for (Note note : part->second.Notes) {
                // LevelAt counts from the start of the section, so it has to be asked before the
                // note is shifted.
                note.Force *= part->second.LevelAt(note.Beat);
                note.Beat += score.Beats;
                voice.Notes.push_back(note);
                voice.Written = true;
            }
            if (!part->second.Follows.Kind.empty())
                spans.push_back({i, &part->second.Follows, score.Beats, section.Beats});
        }
        score.Beats += section.Beats;
        score.Ends.push_back(score.Beats);
    }
    std::map<size_t, std::vector<std::vector<int>>> spelled;
    for (const Span& span : spans) {
        const Voice& voice = score.Voices[span.Voice];
        if (span.Follows->Kind != "beats" && !spelled.count(span.Voice))
            spelled[span.Voice] = SpellChords(score.Chords, voice.Low, voice.High, voice.Tones);
        Follow(score, score.Voices[span.Voice], *span.Follows, span.Beat, span.Beats, spelled[span.Voice]);
    }
    // Followed notes were appended after all written ones. Play and CheckMelody look at
    // neighbouring notes and need them in order of time.
    for (Voice& voice : score.Voices)
        std::stable_sort(voice.Notes.begin(), voice.Notes.end(),
                         [](const Note& a, const Note& b) { return a.Beat < b.Beat; });
}

}  // namespace sound
