#pragma once
#include "battle/figures/effects/EffectOngoingReaction.h"

class EffectOnGoingExplosion : public EffectOngoingReaction {
  public:
    // Where; and an effect that ends by itself.
    engine::Ref<engine::Object> ExplosionPos{}, ExplosionTemplate{};

  protected:
    void React() override;
};
