#pragma once
#include "battle/rules/Battle.h"

// Whoever has nobody in reach goes to the nearest enemy.
class Approach {
  public:
    // All enemies of the side whose turn it is.
    explicit Approach(const Battle& battle);
    // A walk that brings him nearer; none when he has walked already, or nothing does.
    std::optional<Order> Of(const Unit& unit) const;

  private:
    int CostFrom(Tile tile) const;  // to the nearest one, as if nobody else stood there

    const Battle& _battle;
    std::map<Tile, int> _costs{};
};
