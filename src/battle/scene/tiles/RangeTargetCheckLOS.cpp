/*
 * Decides for single cells whether they stop a shot, leaving out the shooter and the unit shot at.
 * Both constructors gather the IDs to ignore; IsBlocked looks at units first, then at obstacles.
 * The two maps are held by reference and must outlive the checker.
 */
#include "battle/scene/tiles/RangeTargetCheckLOS.h"

#include "battle/figures/units/GameHero.h"
#include "battle/scene/level/GameObstacle.h"

RangeTargetCheckLOS::RangeTargetCheckLOS(const UnitMap& units, const ObstacleMap& obstacles,
                                         const GameHero* attacker, const GameHero* target)
    : _units(units), _obstacles(obstacles) {
    if (attacker) _ignoreHeroIDs.insert(attacker->HeroID);
    if (target) _ignoreHeroIDs.insert(target->HeroID);
}

RangeTargetCheckLOS::RangeTargetCheckLOS(const UnitMap& units, const ObstacleMap& obstacles,
                                         const GameHero* attacker, const Coordinate& target)
    : RangeTargetCheckLOS(units, obstacles, attacker, nullptr) {
    if (const auto unit = units.Get(target)) _ignoreHeroIDs.insert(unit->UniqueID());
}

bool RangeTargetCheckLOS::IsBlocked(const Coordinate& cell, bool isStart, bool isEnd) {
    if (isStart || isEnd) return false;
    const auto unit = _units.Get(cell);
    // The end cells are already let through; the IDs cover further cells of a large attacker or
    // target.
    if (unit && unit->BlockLOS() && !_ignoreHeroIDs.contains(unit->UniqueID())) return true;
    const auto obstacle = _obstacles.Get(cell);
    return obstacle && obstacle->BlockLOS;
}
