#pragma once
#include "battle/figures/effects/EffectOngoingReaction.h"

class EffectOnGoingExplosion : public EffectOngoingReaction {
  public:
    engine::Ref<engine::Object> ExplosionPos{}, ExplosionTemplate{};  // where, and what ends by itself

  protected:
    void React() override;
};
