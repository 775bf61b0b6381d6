#pragma once

#include "sounds/instruments/Instrument.h"

#include <functional>

namespace sound {

// Drums, bells and other struck bodies: `Hit` gives the sound of one stroke.
class Struck : public Instrument {
  public:
    using Hit = std::function<Samples(const Stroke&, Chance&)>;
    Struck(Hit hit, double gain) : _hit(std::move(hit)), _gain(gain) {}

    Stereo Play(const std::vector<Stroke>& strokes, Chance& chance) const override;

  private:
    Hit _hit;
    double _gain;
};

// A skin over a frame or barrel; `hz` is its lowest note, `ring` in seconds.
Samples Drum(double hz, double ring, double stick, double force, Chance& chance);
Samples Bell(double hz, double ring, double force);
// A glassy tone: a sine whose pitch a second one bends.
Samples Glass(double hz, double ring, double force);
Samples Shaker(double hz, double length, double force, Chance& chance);

}  // namespace sound
