#pragma once
#include "battle/figures/effects/BaseEffectAttack.h"

// Shows an impact for each target, one after another: at the target, or at the attacker if PositionOnAttacker
// is set. It strikes no unit: the attacker's swing does that.
class AttackMelee : public BaseEffectAttack {
  public:
    engine::Ref<engine::Object> ImpactTemplate{};
    float FireInterval = 0;  // seconds

  protected:
    void OnInit() override;

  private:
    engine::Routine Play();
};
