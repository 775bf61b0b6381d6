#pragma once

#include "sounds/instruments/Instrument.h"
#include "sounds/instruments/Timbre.h"

#include <map>

namespace sound {

// How a bowed, blown or sung note is played.
struct Manner {
    Timbre Colour{};
    int Players = 1;
    // Spread of the musicians' tuning in cents.
    double Apart = 0;
    double Width = 0;
    double Attack = 0.06;
    double Release = 0.12;
    // A note slides to its pitch at its start. After this many seconds, a third of the way is left. A finger
    // on a string takes longer than a key.
    double Glide = 0.006;
    double VibratoHz = 5.2;
    double VibratoCents = 12;
    // Seconds until the vibrato of a held note begins.
    double VibratoAfter = 0.35;
    // The share of breath or bow noise, and its frequency as a multiple of the note's.
    double Breath = 0;
    double BreathAt = 2;
    // Noise at the start of a note.
    double Chiff = 0;
    double Gain = 1;
};

class Held : public Instrument {
  public:
    explicit Held(Manner manner) : _manner(std::move(manner)) {}

    Stereo Play(const std::vector<Stroke>& strokes, Chance& chance) const override;

  private:
    struct Waves {
        Samples Soft{};
        Samples Loud{};
    };

    Samples PlayOne(const Stroke& stroke, const Waves& waves, Chance& chance) const;

    Manner _manner;
};

}  // namespace sound
