#pragma once
#include "battle/figures/effects/attack/CombinedEffect.h"

// Leaps from the attacker to the first target, and on from each target to the next.
class ChainEffect : public CombinedEffect {
  public:
    float FireInterval = 0;  // seconds

  protected:
    void OnInit() override;

  private:
    engine::Routine Play();
};
