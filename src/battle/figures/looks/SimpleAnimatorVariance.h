#pragma once
#include "battle/figures/looks/Variance.h"

// On a part that a variance may choose: the animations of its bearer.
class SimpleAnimatorVariance : public Variance {
  public:
    // Where one is empty, the bearer keeps his own animation.
    std::string IdleAnimation{}, MoveAnimation{}, HitAnimation{}, DeathAnimation{};

    void Select(const XXHash& hash) override;
};
