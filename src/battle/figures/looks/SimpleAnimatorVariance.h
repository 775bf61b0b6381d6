#pragma once
#include "battle/figures/looks/Variance.h"

// Set on a part that a variance may choose: gives its bearer other animations.
// No asset uses it yet.
class SimpleAnimatorVariance : public Variance {
  public:
    // For an empty name the bearer keeps his own animation.
    std::string IdleAnimation{}, MoveAnimation{}, HitAnimation{}, DeathAnimation{};

    void Select(const XXHash& hash) override;
};
