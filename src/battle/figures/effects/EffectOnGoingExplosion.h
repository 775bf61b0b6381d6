#pragma once
#include "battle/figures/effects/EffectOngoingReaction.h"

class EffectOnGoingExplosion : public EffectOngoingReaction {
  public:
    // The place of the explosion, and its effect, which ends by itself.
    engine::Ref<engine::Object> ExplosionPos{}, ExplosionTemplate{};

  protected:
    void React() override;
};
