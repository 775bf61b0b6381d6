/*
 * Combines rectangles of tiles one axis at a time, counting both edges as part of the box.
 */
#include "foundation/tiles/BoundingBox.h"

#include <algorithm>

void BoundingBox::UpdateFromJSON(const engine::Json& node, const JSONOptions&) {
    // Bad input leaves the values as they were; a box just built from it stays all zeros, which
    // covers tile 0,0 and is not empty.
    if (!node.IsArray() || node.Size() != 4) {
        engine::LogError("Trying to read BoundingBox from invalid JSON");
        return;
    }
    MinX = node[0].Int();
    MinY = node[1].Int();
    MaxX = node[2].Int();
    MaxY = node[3].Int();
}

std::optional<BoundingBox> BoundingBox::Intersection(const BoundingBox& b) const {
    BoundingBox shared;
    shared.MinX = std::max(MinX, b.MinX);
    shared.MinY = std::max(MinY, b.MinY);
    shared.MaxX = std::min(MaxX, b.MaxX);
    shared.MaxY = std::min(MaxY, b.MaxY);
    // Equal edges still share a column or row: 0..2 and 2..5 give 2..2, but 0..2 and 3..5 give
    // 3..2, so nothing.
    return shared.MaxX < shared.MinX || shared.MaxY < shared.MinY ? std::nullopt : std::optional(shared);
}

BoundingBox BoundingBox::Total(const BoundingBox& b) const {
    BoundingBox total;
    total.MinX = std::min(MinX, b.MinX);
    total.MinY = std::min(MinY, b.MinY);
    total.MaxX = std::max(MaxX, b.MaxX);
    total.MaxY = std::max(MaxY, b.MaxY);
    return total;
}

bool BoundingBox::Adjacent(const BoundingBox& b) const {
    // The added 1 accepts boxes that only touch: for 0..2 and 3..5 it compares 3 <= 3, for 0..2
    // and 4..5 it compares 4 <= 3.
    return std::max(MinX, b.MinX) <= std::min(MaxX + 1, b.MaxX + 1) &&
           std::max(MinY, b.MinY) <= std::min(MaxY + 1, b.MaxY + 1);
}
