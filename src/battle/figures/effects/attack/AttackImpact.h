#pragma once
#include "battle/figures/effects/BaseEffectAttack.h"

// Shows an impact where it stands, once a volley lets it go, or at once when used alone. It strikes no unit.
class AttackImpact : public BaseEffectAttack {
  public:
    engine::Ref<engine::Object> ImpactTemplate{};

    void Fire() override;
    void OnFrame() override { Fire(); }

  protected:
    void OnInit() override {}
};
