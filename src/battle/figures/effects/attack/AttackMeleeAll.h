#pragma once
#include "battle/figures/effects/BaseEffectAttack.h"

// One impact at the attacker for all that he hits. It strikes no unit: the attacker's swing does that.
class AttackMeleeAll : public BaseEffectAttack {
  public:
    engine::Ref<engine::Object> ImpactTemplate{};

  protected:
    void OnInit() override;
};
