/*
 * Renders a score to stereo sound. Pulse turns beats into seconds, Play turns each voice's notes
 * into strokes, and the voice's instrument makes sound of them. Perform sums the voices twice,
 * once dry and once as the share sent to the reverb, then mixes both, shapes the end for a loop or
 * a single playing, and sets the loudness.
 */
#include "sounds/music/Performance.h"

#include "sounds/instruments/Instrument.h"
#include "sounds/kit/Filter.h"
#include "sounds/kit/Level.h"
#include "sounds/kit/Reverb.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace sound {

namespace {

// When each beat falls, in seconds. The last bar of a section takes 4.5% longer than the others.
class Pulse {
  public:
    // Stores the second at which each bar starts, plus the end of the last bar, which At needs to
    // interpolate. At tempo 120 and a meter of 4 a bar takes 2 seconds, and one that closes a
    // section 2.09. The score must hold at least one bar.
    explicit Pulse(const Score& score) : _meter(score.Meter) {
        const double bar = score.Meter * 60 / score.Tempo;
        for (double beat = 0; beat < score.Beats + score.Meter; beat += score.Meter) {
            _bars.push_back(_bars.empty() ? 0 : _bars.back() + _last);
            const bool closes = std::any_of(score.Ends.begin(), score.Ends.end(), [&](double end) {
                return std::abs(end - beat - score.Meter) < 0.01;
            });
            _last = bar * (closes ? 1.045 : 1.0);
        }
    }
    double At(double beat) const {
        // The last bar's pace also serves for beats at or past the end.
        const size_t bar = std::min(size_t(beat / _meter + 1e-6), _bars.size() - 2);
        return _bars[bar] + (_bars[bar + 1] - _bars[bar]) * (beat / _meter - double(bar));
    }

  private:
    double _meter;
    double _last = 0;
    std::vector<double> _bars{};
};

std::vector<Stroke> Play(const Score& score, const Voice& voice, const Pulse& pulse, Chance& chance) {
    std::vector<Stroke> strokes;
    for (size_t i = 0; i < voice.Notes.size(); ++i) {
        const Note& note = voice.Notes[i];
        const double inBar = std::fmod(note.Beat + 1e-6, score.Meter),
                     inBeat = std::fmod(note.Beat + 1e-6, 1.0);
        // The first beat of a bar is louder, notes between beats are softer, and each four bars swell once.
        double force = note.Force * (inBar < 0.01 ? 1.07 : inBeat < 0.01 ? 1.0 : 0.9);
        // The factor rises from 0.95 to 1.04 after two bars and falls back by the end of the
        // fourth.
        force *= 0.95 + 0.09 * std::sin(std::numbers::pi * std::fmod(note.Beat / score.Meter / 4, 1.0));
        force *= 1 + chance.Around(0.05);

        Stroke stroke{pulse.At(note.Beat) + chance.Around(voice.Loose), 0, note.Pitch,
                      std::clamp(force, 0.08, 1.0)};
        stroke.Start = std::max(0.0, stroke.Start);
        stroke.Length = std::max(0.03, pulse.At(note.Beat + note.Beats) - pulse.At(note.Beat));
        // A written note that starts just as the one before ends learns which pitch it comes from.
        // A gap, such as after a note shortened with "'", breaks this link.
        if (voice.Written && i &&
            std::abs(voice.Notes[i - 1].Beat + voice.Notes[i - 1].Beats - note.Beat) < 0.01)
            stroke.From = voice.Notes[i - 1].Pitch;
        // The grace note starts 0.07 seconds early and overlaps the main note slightly. Too close
        // to the start of the piece there is no time for it, and it is left out.
        if (note.Grace && stroke.Start > 0.1) {
            strokes.push_back({stroke.Start - 0.07, 0.075, note.Grace, stroke.Force * 0.75, stroke.From});
            stroke.From = note.Grace;
        }
        strokes.push_back(stroke);
    }
    return strokes;
}

// Pans a whole group of instruments: the far side gets quieter, and the group keeps its width.
void Place(Stereo& sound, double pan) {
    // The near side stays as it is: a pan of 0.5 leaves the left at about 0.81, a pan of 1 at
    // about 0.31.
    const double left = pan > 0 ? std::cos(pan * std::numbers::pi / 2 * 0.8) : 1;
    const double right = pan < 0 ? std::cos(pan * std::numbers::pi / 2 * 0.8) : 1;
    for (float& x : sound.Left) x = float(x * left);
    for (float& x : sound.Right) x = float(x * right);
}

// Lifts the high frequencies, which synthesised instruments lack.
void AddAir(Samples& samples) {
    Filter high(2400, 0.6);
    for (float& x : samples) x = float(x + 0.5 * high.High(x));
}

void FoldIntoLoop(Samples& samples, size_t length) {
    // The remainder lets a tail longer than the loop wrap round more than once.
    for (size_t i = length; i < samples.size(); ++i) samples[i % length] += samples[i];
    samples.resize(length);
}

void EndSoftly(Stereo& sound) {
    size_t end = sound.Size();
    while (end > 1 && std::abs(sound.Left[end - 1]) + std::abs(sound.Right[end - 1]) < 0.002) --end;
    sound.Resize(end);
    const size_t fade = std::min(end, SamplesIn(0.25));
    for (size_t i = 0; i < fade; ++i)
        for (Samples* side : {&sound.Left, &sound.Right})
            (*side)[end - 1 - i] *= float(double(i) / double(fade));
}

}  // namespace

Stereo Perform(const Score& score) {
    const Pulse pulse(score);
    Stereo dry, sent;
    for (size_t i = 0; i < score.Voices.size(); ++i) {
        const Voice& voice = score.Voices[i];
        // Each voice has a seed of its own: seed 2 and voice 3 give 203.
        Chance chance(score.Seed * size_t(100) + i);
        Stereo played = FindInstrument(voice.Instrument)->Play(Play(score, voice, pulse, chance), chance);
        Place(played, voice.Pan);
        const double gain = FromDecibels(voice.Gain);
        dry.Add(played, gain);
        sent.Add(played, gain * voice.Room);
    }
    for (Samples* side : {&sent.Left, &sent.Right}) HighPass(*side, 180);
    dry.Add(Reverberate(sent, {.Ring = score.Ring}), 1);
    for (Samples* side : {&dry.Left, &dry.Right}) {
        HighPass(*side, 32);
        AddAir(*side);
    }

    if (score.Loop) {
        const size_t length = SamplesIn(pulse.At(score.Beats));
        FoldIntoLoop(dry.Left, length);
        FoldIntoLoop(dry.Right, length);
    }
    // The compressor's threshold is relative to Loudness, so the level is set before it, and once
    // more after it because compression and the trimmed end change it.
    Master(dry, score.Loudness, score.Loop);
    Compress(dry, {.Threshold = score.Loudness - 2}, score.Loop);
    if (!score.Loop) EndSoftly(dry);
    Master(dry, score.Loudness, score.Loop);
    return dry;
}

}  // namespace sound
