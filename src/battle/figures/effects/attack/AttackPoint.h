#pragma once
#include "battle/figures/effects/BaseEffectAttack.h"

// An effect that shows at the target, turned in the direction of the attack.
class AttackPoint : public BaseEffectAttack {
  public:
    float DamageDelay = 0, TotalDuration = 0;  // seconds from the start; each further hit adds 0.1

  protected:
    void OnInit() override;
    engine::Routine CamToTarget() override { return ShowSoon(Host().Transform().Position()); }

  private:
    engine::Routine Play();
};
