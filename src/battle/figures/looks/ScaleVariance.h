#pragma once
#include "battle/figures/looks/Variance.h"

// Makes its object a little longer or shorter along each axis, so that trees differ.
class ScaleVariance : public Variance {
  public:
    float ScaleDelta = 0;  // the most by which each axis grows or shrinks

    void Select(const XXHash& hash) override;
};
