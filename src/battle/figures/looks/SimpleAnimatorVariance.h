#pragma once
#include "battle/figures/looks/Variance.h"

// On a part that may be chosen: how its bearer stands, walks, suffers and falls with it.
class SimpleAnimatorVariance : public Variance {
  public:
    std::string IdleAnimation{}, MoveAnimation{}, HitAnimation{}, DeathAnimation{};  // empty: as without it

    void Select(const XXHash& hash) override;
};
