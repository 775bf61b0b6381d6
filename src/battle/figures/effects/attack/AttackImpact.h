#pragma once
#include "battle/figures/effects/BaseEffectAttack.h"

// An impact where it stands, once a volley lets it go. Alone it does so by itself. It strikes nobody.
class AttackImpact : public BaseEffectAttack {
  public:
    engine::Ref<engine::Object> ImpactTemplate{};

    void Fire() override;
    void OnFrame() override { Fire(); }

  protected:
    void OnInit() override {}
};
