#pragma once
#include "battle/figures/animators/HeroAnimator.h"

// A model that turns slowly, and does nothing else.
// No asset uses it yet.
class StaticAnimator : public HeroAnimator {
  public:
    void Face(int32_t facing) override;
};
