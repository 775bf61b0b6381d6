#pragma once
#include "battle/figures/effects/BaseEffectAttack.h"

// An impact at each target, one after another. It strikes no unit: the attacker's swing does that.
class AttackMelee : public BaseEffectAttack {
  public:
    engine::Ref<engine::Object> ImpactTemplate{};
    float FireInterval = 0;  // seconds

  protected:
    void OnInit() override;

  private:
    engine::Routine Play();
};
