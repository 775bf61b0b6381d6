#pragma once
#include "foundation/tiles/Coordinate.h"

#include <cstdint>
#include <memory>
#include <vector>

// A tile that a unit can reach. A node of a PathData keeps its whole route, and outlives the PathData.
struct PathNode {
    Coordinate Pos{};
    int32_t Cost = -1;     // the lowest cost from the start; -1: not reached
    int32_t PathBack = 0;  // direction to the previous tile of the way
    int32_t StepsHere = 0;
    bool Blocked = false;                            // the unit cannot stand here
    bool Closed = false;                             // true for the start
    std::shared_ptr<const PathNode> PathNodeHere{};  // the previous tile of the way; none for the first step

    void Reset();
    // The directions that lead here from the start.
    std::vector<int32_t> Steps() const;
};
using PathNodePointer = std::shared_ptr<const PathNode>;
