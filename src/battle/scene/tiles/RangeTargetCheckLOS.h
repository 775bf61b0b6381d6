#pragma once
#include "battle/scene/level/BoardMaps.h"
#include "foundation/tiles/Coordinate.h"

#include <set>

class GameHero;

// Finds what blocks a shot from one hero at another or at a tile.
class RangeTargetCheckLOS : public LineOfFireChecker {
  public:
    RangeTargetCheckLOS(const UnitMap& units, const ObstacleMap& obstacles, const GameHero* attacker,
                        const GameHero* target);
    RangeTargetCheckLOS(const UnitMap& units, const ObstacleMap& obstacles, const GameHero* attacker,
                        const Coordinate& target);

    bool IsBlocked(const Coordinate& cell, bool isStart, bool isEnd) override;

  private:
    const UnitMap& _units;
    const ObstacleMap& _obstacles;
    std::set<int32_t> _ignoreHeroIDs{};
};
