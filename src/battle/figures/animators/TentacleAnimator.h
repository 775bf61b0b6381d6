#pragma once
#include "battle/figures/animators/SimpleAnimator.h"

namespace engine {
class ParticlePlayer;
}

// A creature with several arms that reaches through a gate. It dies in stages, and the battle waits for it.
class TentacleAnimator : public SimpleAnimator {
  public:
    // ---- set on each model ----
    std::vector<engine::Ref<engine::ClipPlayer>> AnimationsExtra{};  // the clip players of the other arms
    engine::Ref<engine::Object> Explosion{};
    std::vector<engine::Ref<engine::ParticlePlayer>> Gate{};
    std::vector<engine::Ref<engine::Object>> ShrinkTransforms{};
    std::shared_ptr<engine::Sound> SoundCharge{}, SoundExplosion{};
    float DeathSpeed = 1;  // at 1 the death takes 7.5 seconds

    void TakeHit() override;
    void Die(Callback done, bool instant) override;
    void Shrink(float value);

  private:
    engine::Routine Burst(Callback done);
    void Writhe(float speed, float extraFrom, float extraTo);
};
