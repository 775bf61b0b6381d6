#pragma once
#include "foundation/records/JSONSerializable.h"
#include "foundation/tiles/Coordinate.h"

#include <glm/vec2.hpp>
#include <optional>

// A rectangle of tiles, which includes its edges. The server sends it as [MinX, MinY, MaxX, MaxY].
struct BoundingBox : IJSONSerializable {
    int32_t MinX = 0, MinY = 0, MaxX = 0, MaxY = 0;

    BoundingBox() = default;
    BoundingBox(const Coordinate& pos, const Coordinate& size)
        : MinX(pos.X), MinY(pos.Y), MaxX(pos.X + size.X - 1), MaxY(pos.Y + size.Y - 1) {}
    explicit BoundingBox(const engine::Json& node) { BoundingBox::UpdateFromJSON(node); }
    void UpdateFromJSON(const engine::Json& node, const JSONOptions& options = {}) override;

    bool IsPointInside(int32_t x, int32_t y) const {
        return MinX <= x && x <= MaxX && MinY <= y && y <= MaxY;
    }
    bool IsPointInside(const Coordinate& c) const { return IsPointInside(c.X, c.Y); }
    Coordinate GetLowerBounds() const { return {MinX, MinY}; }
    Coordinate GetUpperBounds() const { return {MaxX, MaxY}; }
    glm::vec2 GetSize() const { return {MaxX - MinX + 1, MaxY - MinY + 1}; }

    std::optional<BoundingBox> Intersection(const BoundingBox& b) const;  // empty if they share no tile
    BoundingBox Total(const BoundingBox& b) const;                        // the smallest box around both
    bool Adjacent(const BoundingBox& b) const;  // true if they overlap or touch, also at a corner
};
