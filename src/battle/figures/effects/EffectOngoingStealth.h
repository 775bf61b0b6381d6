#pragma once
#include "battle/figures/effects/BaseEffectOngoing.h"

// Darkens a unit that hides.
class EffectOngoingStealth : public BaseEffectOngoing {
  public:
    float Brightness = 1;

  protected:
    void OnEffectStart() override;
    void OnEffectEnd() override;
};
