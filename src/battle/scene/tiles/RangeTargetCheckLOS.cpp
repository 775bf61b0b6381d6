#include "battle/scene/tiles/RangeTargetCheckLOS.h"

#include "battle/figures/units/GameHero.h"
#include "battle/scene/level/GameObstacle.h"

RangeTargetCheckLOS::RangeTargetCheckLOS(const UnitMap& units, const ObstacleMap& obstacles, const GameHero*,
                                         const GameHero*)
    : _units(units), _obstacles(obstacles) {}

RangeTargetCheckLOS::RangeTargetCheckLOS(const UnitMap& units, const ObstacleMap& obstacles, const GameHero*,
                                         const Coordinate&)
    : _units(units), _obstacles(obstacles) {}

bool RangeTargetCheckLOS::IsBlocked(const Coordinate&, bool, bool) { return false; }
