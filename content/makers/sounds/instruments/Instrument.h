#pragma once

#include "sounds/kit/Audio.h"
#include "sounds/kit/Chance.h"

#include <memory>
#include <string>

namespace sound {

// A note as it is played: in seconds, with its force from 0 to 1.
struct Stroke {
    double Start = 0;
    double Length = 0;
    int Pitch = 60;
    double Force = 0.5;
    // In a voice with written notes, the pitch of the note before if no rest lies between; else 0.
    int From = 0;
};

class Instrument {
  public:
    virtual ~Instrument() = default;
    virtual Stereo Play(const std::vector<Stroke>& strokes, Chance& chance) const = 0;
};

// Throws for an unknown name.
std::unique_ptr<Instrument> FindInstrument(const std::string& name);

double PitchToHz(double pitch);

}  // namespace sound
