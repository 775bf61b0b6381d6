#pragma once
#include "battle/figures/effects/BaseEffectAttack.h"

// An effect that shows at the target, turned in the direction of the attack.
class AttackPoint : public BaseEffectAttack {
  public:
    // Seconds from the start to the first hit, and to the end. Each further hit delays the end by 0.1.
    float DamageDelay = 0, TotalDuration = 0;

  protected:
    void OnInit() override;
    engine::Routine CamToTarget() override { return ShowSoon(Host().Transform().Position()); }

  private:
    engine::Routine Play();
};
