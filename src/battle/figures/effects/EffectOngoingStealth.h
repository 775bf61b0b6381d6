#pragma once
#include "battle/figures/effects/BaseEffectOngoing.h"

// A unit in the shadows.
class EffectOngoingStealth : public BaseEffectOngoing {
  public:
    float Brightness = 1;

  protected:
    void OnEffectStart() override;
    void OnEffectEnd() override;
};
