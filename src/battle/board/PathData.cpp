/*
 * Spreads each reachable position over the tiles that a unit of the given size covers from there.
 */
#include "battle/board/PathData.h"

PathData::Nodes PathData::CopyWithExtraSizeNodes(const Coordinate& size) const {
    Nodes covered;
    for (const auto& [pos, node] : PathNodes)
        for (int32_t x = 0; x < size.X; ++x)
            for (int32_t y = 0; y < size.Y; ++y) {
                PathNodePointer& best = covered[pos + Coordinate(x, y)];
                // On equal cost the earlier node stays.
                if (!best || node->Cost < best->Cost) best = node;
            }
    return covered;
}
