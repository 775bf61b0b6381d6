#pragma once
#include "battle/figures/effects/EffectOngoingReaction.h"

namespace engine {
class ParticlePlayer;
}

// Flames that fly from a unit in the direction in which it looks, up to what blocks the line.
// No asset uses it yet.
class EffectOnGoingFlameline : public EffectOngoingReaction {
  public:
    engine::Ref<engine::ParticlePlayer> FlameLine{};

  protected:
    void React() override;
};
