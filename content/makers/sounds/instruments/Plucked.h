#pragma once

#include "sounds/instruments/Instrument.h"
#include "sounds/instruments/Timbre.h"

namespace sound {

struct String {
    // Seconds until a note of 220 Hz has fallen by 60 dB; lower notes ring longer.
    double Ring = 4;
    // How fast high frequencies die away: 0 is as slowly as low ones, 0.5 is fastest.
    double Dull = 0.2;
    // Where the string is plucked, as a part of its length.
    double Place = 0.2;
    // Highest frequency in Hz that the finger excites at full force: a hard one sounds brighter.
    double Finger = 6000;
    // What the wooden body adds, in dB.
    std::vector<Formant> Body{};
    // True: a note ends with its written length. False: it rings out.
    bool Damped = false;
    // Low notes lie on one side, high ones on the other.
    double Width = 0.3;
    double Gain = 1;
};

Samples Pluck(const String& string, double hz, double force, Chance& chance);

class Plucked : public Instrument {
  public:
    explicit Plucked(String string) : _string(std::move(string)) {}

    Stereo Play(const std::vector<Stroke>& strokes, Chance& chance) const override;

  private:
    String _string;
};

}  // namespace sound
