#include "battle/scene/tiles/PathFinding.h"

#include "battle/figures/units/GameUnit.h"
#include "battle/scene/level/GameObstacle.h"

PathFinding::PathFinding(const BoundingBox& bounds, int32_t sizeX, int32_t sizeY, const Obstacles& obstacles,
                         const UnitMap& units)
    : _bounds(bounds), _sizeX(sizeX), _sizeY(sizeY), _units(units) {
    ReCompute(obstacles);
}

void PathFinding::ReCompute(const Obstacles&) {}

std::shared_ptr<const PathData> PathFinding::GetValidMoveNodes(const GameUnit&, const Coordinate&, int32_t,
                                                               bool) {
    return {};
}

void PathFinding::Expand(const GameUnit&, PathNode&, int32_t) {}

bool PathFinding::CanStand(const GameUnit&, const Coordinate&) const { return false; }

Coordinate PathFinding::GetCoordLineLast(const Coordinate& pos, int32_t) const { return pos; }

void PathFinding::SetBlockedNodes(const std::vector<Coordinate>& tiles, int32_t id) {
    for (const Coordinate& tile : tiles) _blockedNodes.Set(tile, id);
}
