#pragma once

#include "sounds/kit/Audio.h"

namespace sound {

// A second-order filter with three outputs, stable while its frequency moves.
class Filter {
  public:
    // `sharpness` 0.7 is flat; above 1 the frequency itself stands out.
    explicit Filter(double hz, double sharpness = 0.7071) { Tune(hz, sharpness); }

    void Tune(double hz, double sharpness);
    void Feed(double x) {
        const double v3 = x - _s2;
        const double v1 = _a1 * _s1 + _a2 * v3;
        const double v2 = _s2 + _a2 * _s1 + _a3 * v3;
        _s1 = 2 * v1 - _s1;
        _s2 = 2 * v2 - _s2;
        _low = v2;
        _band = v1;
        _high = x - _k * v1 - v2;
    }
    double Low(double x) { return Feed(x), _low; }
    // Passes a band around the frequency, with gain 1 at its middle.
    double Band(double x) { return Feed(x), _band * _k; }
    double High(double x) { return Feed(x), _high; }

  private:
    double _k = 0, _a1 = 0, _a2 = 0, _a3 = 0;
    double _s1 = 0, _s2 = 0;
    double _low = 0, _band = 0, _high = 0;
};

void LowPass(Samples& samples, double hz, double sharpness = 0.7071);
void HighPass(Samples& samples, double hz, double sharpness = 0.7071);
void BandPass(Samples& samples, double hz, double sharpness);
// Lifts or lowers what lies around a frequency.
void Shape(Samples& samples, double hz, double sharpness, double decibels);

}  // namespace sound
