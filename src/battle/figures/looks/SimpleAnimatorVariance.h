#pragma once
#include "battle/figures/looks/Variance.h"

// On a part that a variance may choose: the animations of its bearer.
class SimpleAnimatorVariance : public Variance {
  public:
    std::string IdleAnimation{}, MoveAnimation{}, HitAnimation{}, DeathAnimation{};  // empty: as without it

    void Select(const XXHash& hash) override;
};
