/*
 * Searches the board for the tiles a unit can walk to within a cost limit. ReCompute lays out the
 * nodes and the tiles blocked by obstacles; GetValidMoveNodes resets the nodes, lets Expand fill
 * them recursively and hands out linked copies. The nodes are shared by all searches, so each one
 * overwrites the last. The unit map is held by reference and must outlive this object.
 */
#include "battle/scene/tiles/PathFinding.h"

#include "battle/figures/units/GameUnit.h"
#include "battle/scene/level/GameObstacle.h"

namespace {

constexpr int32_t Margin = 2;  // a unit may come from beside the board

}  // namespace

PathFinding::PathFinding(const BoundingBox& bounds, int32_t sizeX, int32_t sizeY, const Obstacles& obstacles,
                         const UnitMap& units)
    : _bounds(bounds), _sizeX(sizeX), _sizeY(sizeY), _units(units) {
    ReCompute(obstacles);
}

void PathFinding::ReCompute(const Obstacles& obstacles) {
    _tempNodes.clear();
    _nodes.Clear();
    for (int32_t x = _bounds.MinX - Margin; x <= _bounds.MaxX + Margin; ++x)
        for (int32_t y = _bounds.MinY - Margin; y <= _bounds.MaxY + Margin; ++y) _nodes[{x, y}].Pos = {x, y};
    _blockedNodesStatic.Clear();
    for (const auto& obstacle : obstacles)
        if (obstacle)
            for (const Coordinate& tile : obstacle->Positions) _blockedNodesStatic.Set(tile, obstacle);
    _blockedNodes.Clear();
}

std::shared_ptr<const PathData> PathFinding::GetValidMoveNodes(const GameUnit& unit, const Coordinate& pos,
                                                               int32_t movement, bool ignoreBounds) {
    PathNode* start = _nodes.Find(pos);
    if (!start || (!ignoreBounds && !_bounds.IsPointInside(pos))) return {};
    for (auto& [tile, node] : _nodes) node.Reset();
    _tempNodes.clear();
    start->Cost = 0;
    // Closed keeps the search from returning to the start, so the start is not among the results.
    start->Closed = true;
    Expand(unit, *start, movement * 10);

    engine::OrderedMap<Coordinate, std::shared_ptr<PathNode>> copies;
    // Copies are needed since the next search resets _nodes. All of them must exist before the
    // links are set, because a tile may come before its predecessor in the map.
    for (const PathNode* node : _tempNodes) copies.Set(node->Pos, std::make_shared<PathNode>(*node));
    const auto result = std::make_shared<PathData>();
    for (const auto& [tile, node] : copies) {
        node->PathNodeHere = copies.Get(MoveDirection(tile, node->PathBack));
        result->PathNodes.Set(tile, node);
    }
    return result;
}

// Searches on from each neighbour before it looks at the next one, and returns to a tile only for a cheaper
// way.
void PathFinding::Expand(const GameUnit& unit, PathNode& node, int32_t budget) {
    for (int32_t direction = 0; direction <= 8; ++direction) {
        const Coordinate pos = MoveDirection(node.Pos, direction);
        if (direction == None || !_bounds.IsPointInside(pos)) continue;
        PathNode& next = *_nodes.Find(pos);
        const int32_t cost = node.Cost + Cost[static_cast<size_t>(direction)];
        const bool reached = next.Cost != -1;
        // An equal cost is refused too, so among equally cheap ways the first one found stays, and
        // the order of directions decides which that is.
        if (next.Blocked || next.Closed || cost > budget || (reached && cost >= next.Cost)) continue;
        if (!reached) {
            next.Blocked = !CanStand(unit, pos);
            if (next.Blocked) continue;
            _tempNodes.push_back(&next);
        }
        next.Cost = cost;
        // The opposite direction: a tile entered by direction 1 has 7 as its way back.
        // GetValidMoveNodes follows it to find the predecessor.
        next.PathBack = 8 - direction;
        next.StepsHere = node.StepsHere + 1;
        if (cost < budget) Expand(unit, next, budget);
    }
}

bool PathFinding::CanStand(const GameUnit& unit, const Coordinate& pos) const {
    for (const Coordinate& tile : Coordinates::GetCoords(pos, unit.Size())) {
        if (_blockedNodesStatic.Get(tile)) return false;
        // The unit's own tiles do not count as taken, else a large unit could not shift by one
        // tile.
        const auto other = _units.Get(tile);
        if (other && other->UniqueID() != unit.UniqueID() && other->BlockMovement()) return false;
    }
    return true;
}

Coordinate PathFinding::GetCoordLineLast(const Coordinate& pos, int32_t direction) const {
    for (Coordinate last = pos;;) {
        const Coordinate next = MoveDirection(last, direction);
        const auto obstacle = _blockedNodesStatic.Get(next);
        // The test next == last ends a direction that goes nowhere, which would otherwise loop
        // forever. If the first step is barred, pos itself comes back; units do not stop the line.
        if (next == last || !_bounds.IsPointInside(next) || (obstacle && obstacle->BlockLOS)) return last;
        last = next;
    }
}

void PathFinding::SetBlockedNodes(const std::vector<Coordinate>& tiles, int32_t id) {
    for (const Coordinate& tile : tiles) _blockedNodes.Set(tile, id);
}
