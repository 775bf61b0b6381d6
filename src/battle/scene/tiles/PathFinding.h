#pragma once
#include "battle/board/PathData.h"
#include "battle/board/TileDirections.h"
#include "battle/scene/level/BoardMaps.h"
#include "foundation/tiles/BoundingBox.h"

#include <memory>
#include <vector>

// Which tiles a unit can reach, at what cost and by which way. The client sends the way itself, so it matters
// which of several equal ways is found first.
class PathFinding : public TileDirections {
  public:
    using Obstacles = std::vector<engine::Ref<GameObstacle>>;

    PathFinding(const BoundingBox& bounds, int32_t sizeX, int32_t sizeY, const Obstacles& obstacles,
                const UnitMap& units);
    void ReCompute(const Obstacles& obstacles);  // call this when obstacles are gone

    // None for a start outside the board. With `ignoreBounds` the start may lie up to 2 tiles beside the
    // board.
    std::shared_ptr<const PathData> GetValidMoveNodes(const GameUnit& unit, const Coordinate& pos,
                                                      int32_t movement, bool ignoreBounds);
    // The last tile from `pos` in this direction before the edge of the board, or before an obstacle that
    // blocks the line of sight.
    Coordinate GetCoordLineLast(const Coordinate& pos, int32_t direction) const;

    // Nothing reads the tiles that these functions note: the search looks at the units themselves.
    void ClearBlockedNodes() { _blockedNodes.Clear(); }
    void SetBlockedNodes(const std::vector<Coordinate>& tiles, int32_t id);

  private:
    void Expand(const GameUnit& unit, PathNode& node, int32_t budget);
    bool CanStand(const GameUnit& unit, const Coordinate& pos) const;

    BoundingBox _bounds;
    int32_t _sizeX, _sizeY;
    const UnitMap& _units;
    engine::OrderedMap<Coordinate, PathNode> _nodes{};
    ObstacleMap _blockedNodesStatic{};
    engine::OrderedMap<Coordinate, int32_t> _blockedNodes{};
    std::vector<PathNode*> _tempNodes{};  // the tiles that the current search has reached
};
