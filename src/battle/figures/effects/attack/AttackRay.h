#pragma once
#include "battle/figures/effects/BaseEffectAttack.h"

// An effect that only waits for `Duration`: its template shows all that is seen. It strikes no unit.
// No asset uses it yet.
class AttackRay : public BaseEffectAttack {
  public:
    float Duration = 0;  // seconds

    void OnFrame() override;

  protected:
    void OnInit() override { _left = Duration; }

  private:
    float _left = 0;
};
