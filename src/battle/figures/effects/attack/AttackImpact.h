#pragma once
#include "battle/figures/effects/BaseEffectAttack.h"

// Shows an impact at its own place, and ends: in the next frame, or as a part of a volley when its turn
// comes. It strikes no unit.
// No asset uses it yet.
class AttackImpact : public BaseEffectAttack {
  public:
    engine::Ref<engine::Object> ImpactTemplate{};

    void Fire() override;
    void OnFrame() override { Fire(); }

  protected:
    void OnInit() override {}
};
