#pragma once
#include "battle/figures/effects/EffectOngoingReaction.h"

namespace engine {
class ParticlePlayer;
}

// Flames that fly from a unit to where he looks, until something stops them.
class EffectOnGoingFlameline : public EffectOngoingReaction {
  public:
    engine::Ref<engine::ParticlePlayer> FlameLine{};

  protected:
    void React() override;
};
