#pragma once
#include "battle/figures/effects/BaseEffectAttack.h"

// Only waits for `Duration`: all that is seen belongs to its template. It strikes no unit.
class AttackRay : public BaseEffectAttack {
  public:
    float Duration = 0;  // seconds

    void OnFrame() override;

  protected:
    void OnInit() override { _left = Duration; }

  private:
    float _left = 0;
};
