#pragma once
#include "battle/figures/effects/BaseEffectOngoing.h"

// The unit's idle animation plays faster or slower: the unit is frozen, or in a rage.
// No asset uses it yet.
class EffectOngoingIdleSpeed : public BaseEffectOngoing {
  public:
    float Multipler = 1;

  protected:
    void OnEffectStart() override;
    void OnEffectEnd() override;

  private:
    void SetSpeed(float factor) const;
};
