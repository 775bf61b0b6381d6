#pragma once
#include "battle/board/PathNode.h"
#include "engine/data/OrderedMap.h"

// Where a unit can go: every tile that a search has reached, without the start.
class PathData {
  public:
    using Nodes = engine::OrderedMap<Coordinate, PathNodePointer>;

    // None if the unit cannot reach the tile.
    PathNodePointer GetNode(const Coordinate& pos) const { return PathNodes.Get(pos); }
    // For a large unit: every tile that it could cover, each with the cheapest destination from which it
    // covers the tile. The node's Pos is that destination, which may be another tile.
    Nodes CopyWithExtraSizeNodes(const Coordinate& size) const;

    Nodes PathNodes{};
};
