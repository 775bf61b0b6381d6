/*
 * Checks an arranged score against rules of melody and voice leading and returns the faults as
 * readable lines, an empty list if there are none. FindFaults tests each written voice alone with
 * CheckMelody and then each pair of written voices with CheckPair. Both ask the score which chord
 * sounds at a beat.
 */
#include "sounds/music/Score.h"

#include <algorithm>
#include <cmath>

namespace sound {

namespace {

std::string Spell(int pitch) {
    static const char* const names[] = {"c", "c#", "d", "eb", "e", "f", "f#", "g", "ab", "a", "bb", "b"};
    return names[pitch % 12] + std::to_string(pitch / 12 - 1);
}

std::string Where(const Score& score, const Voice& voice, double beat) {
    // Bars and beats are counted from 1: beat 9.5 in a meter of 4 reads "bar 3, beat 2.50".
    const int bar = int(beat / score.Meter + 0.001);
    return voice.Name + ", bar " + std::to_string(bar + 1) + ", beat " +
           std::to_string(beat - bar * score.Meter + 1).substr(0, 4) + ": ";
}

// A note outside the chord must belong to the key, last half a bar at most, and go on by a step unless it is
// short.
void CheckMelody(const Score& score, const Voice& voice, std::vector<std::string>& faults) {
    for (size_t i = 0; i < voice.Notes.size(); ++i) {
        const Note& note = voice.Notes[i];
        const Chord& chord = score.ChordAt(note.Beat);
        if (chord.Has(note.Pitch)) continue;
        const std::string what = Where(score, voice, note.Beat) + Spell(note.Pitch) + " over " + chord.Name;
        if (!std::count(score.Scale.begin(), score.Scale.end(), note.Pitch % 12))
            faults.push_back(what + " is foreign to the key");
        const bool last = i + 1 == voice.Notes.size();
        // The last note has nothing to step to, so 99 makes it count as a leap. Two semitones or
        // fewer are a step, and a repeated pitch passes too.
        const int next = last ? 99 : std::abs(voice.Notes[i + 1].Pitch - note.Pitch);
        if (next > 2 && note.Beats > 0.3) faults.push_back(what + " is left by a leap");
        if (note.Beats > score.Meter / 2 + 0.1) faults.push_back(what + " stays too long");
    }
}

// Gives 0 for a rest, which no pitch from ReadPitch can be. A note that ends on the beat no longer
// counts.
int Sounding(const Voice& voice, double beat) {
    for (const Note& note : voice.Notes)
        if (note.Beat <= beat + 0.001 && note.Beat + note.Beats > beat + 0.001) return note.Pitch;
    return 0;
}

void CheckPair(const Score& score, const Voice& a, const Voice& b, std::vector<std::string>& faults) {
    int lastA = 0, lastB = 0;
    for (double beat = 0; beat < score.Beats; beat += 1) {
        const int nowA = Sounding(a, beat), nowB = Sounding(b, beat);
        const int apart = std::abs(nowA - nowB) % 12;
        if (nowA && nowB && lastA && lastB) {
            // 0 is a unison or octave, 7 a fifth, whatever octaves lie between. From c5 over f4 to
            // d5 over g4 both voices rise by 2 and stay a fifth apart, which is reported; repeated
            // notes are not.
            const bool same = apart == std::abs(lastA - lastB) % 12 && (apart == 0 || apart == 7);
            if (same && nowA != lastA && nowA - lastA == nowB - lastB)
                faults.push_back(Where(score, a, beat) + "runs in parallel with " + b.Name);
        }
        const Chord& chord = score.ChordAt(beat);
        // Semitones, major sevenths and minor ninths rub, unless both notes belong to the chord,
        // as b and c do in Cmaj7.
        if (nowA && nowB && (apart == 1 || apart == 11) && !(chord.Has(nowA) && chord.Has(nowB)))
            faults.push_back(Where(score, a, beat) + Spell(nowA) + " rubs against " + Spell(nowB) + " of " +
                             b.Name);
        lastA = nowA;
        lastB = nowB;
    }
}

}  // namespace

std::vector<std::string> FindFaults(const Score& score) {
    std::vector<std::string> faults;
    for (size_t i = 0; i < score.Voices.size(); ++i) {
        const Voice& voice = score.Voices[i];
        if (voice.Notes.empty()) faults.push_back(voice.Name + " never plays");
        if (!voice.Written) continue;
        CheckMelody(score, voice, faults);
        // Starts behind the current voice, so each pair is checked once.
        for (size_t n = i + 1; n < score.Voices.size(); ++n)
            if (score.Voices[n].Written && !voice.Doubles && !score.Voices[n].Doubles)
                CheckPair(score, voice, score.Voices[n], faults);
    }
    return faults;
}

}  // namespace sound
