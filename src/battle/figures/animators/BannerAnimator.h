#pragma once
#include "battle/figures/animators/HeroAnimator.h"

// A banner can be hit and torn down. Its controller has the parameters State, Instant and TakeHit, as a
// fighter's does.
class BannerAnimator : public HeroAnimator {
  public:
    // ---- set on each model ----
    engine::Ref<engine::Animator> Animator{};  // none: the first one below this object
    engine::Ref<engine::Object> DieEffect{};   // shown when the banner is torn down

    void TakeHit() override;
    void Die(Callback done, bool instant) override;

    void OnCreated() override;
};
