#pragma once
#include "battle/figures/looks/Variance.h"

// Makes its object a little longer or shorter along each axis, so that trees differ.
class ScaleVariance : public Variance {
  public:
    float ScaleDelta = 0;  // the most that is added to or taken off each axis' scale

    void Select(const XXHash& hash) override;
};
