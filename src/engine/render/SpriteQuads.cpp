/*
 * Cuts a sprite into textured quads by handling the two axes apart. Split() turns an axis into
 * pieces that pair a stretch of the rectangle with a stretch of the picture, and CutSprite() makes
 * a quad where a row meets a column. Three pieces on both axes give nine quads. Flipping comes
 * last and moves only the corner positions, so the cutting knows nothing of it.
 */
#include "engine/render/SpriteQuads.h"

#include "engine/render/Bitmap.h"
#include "engine/render/Sprite.h"

#include <algorithm>
#include <glm/glm.hpp>

namespace engine {
namespace {

constexpr int MostTiles = 64;  // repeats on one axis: if more are needed, the picture is stretched

struct Piece {
    float From = 0, To = 0;      // ends of the piece in the rectangle
    float UvFrom = 0, UvTo = 0;  // ends of the piece in the picture
    bool Middle = false;
};

// Cuts one axis into border, middle and border.
std::vector<Piece> Split(float from, float size, float uvFrom, float uvTo, float pixels, float low,
                         float high, const SpriteCut& cut, bool tiled) {
    const float uvPixel = pixels > 0 ? (uvTo - uvFrom) / pixels : 0;
    float first = low * cut.BorderScale, last = high * cut.BorderScale;
    if (first + last > size && first + last > 0) {
        // With borders of 30 and 30 in a size of 40, both shrink by 2/3 to 20. Their part of the
        // picture stays whole, so they are squeezed and not cropped.
        const float shrink = std::max(size, 0.f) / (first + last);
        first *= shrink;
        last *= shrink;
    }
    std::vector<Piece> pieces;
    if (first > 0) pieces.push_back({from, from + first, uvFrom, uvFrom + low * uvPixel});
    const float start = from + first, end = from + size - last;
    const float uvStart = uvFrom + low * uvPixel, uvEnd = uvTo - high * uvPixel;
    const float tile = (pixels - low - high) * cut.BorderScale;
    if (tiled && tile > 0 && (end - start) / tile <= MostTiles) {
        // The small margin keeps rounding from adding a sliver of a tile at the end.
        for (float at = start; at < end - 0.001f; at += tile) {
            // The last tile is cut in the rectangle and in the picture alike: a middle of 80 with
            // tiles of 30 gives 30, 30 and 20, the last showing 2/3 of the picture's middle.
            const float part = std::min(1.f, (end - at) / tile);
            pieces.push_back({at, at + tile * part, uvStart, uvStart + (uvEnd - uvStart) * part, true});
        }
    } else if (end > start) {
        pieces.push_back({start, end, uvStart, uvEnd, true});
    }
    if (last > 0) pieces.push_back({end, end + last, uvEnd, uvTo});
    return pieces;
}

}  // namespace

void CutSprite(std::vector<QuadVertex>& corners, const Sprite& sprite, const Rect& place, Color tint,
               const SpriteCut& cut) {
    const glm::vec2 min = sprite.UvMin(), max = sprite.UvMax();
    const glm::vec4 border = sprite.Border;
    const auto columns = Split(place.Min.x, place.Size.x, min.x, max.x, sprite.Area.Size.x, border.x,
                               border.z, cut, sprite.Tiled);
    const auto rows = Split(place.Min.y, place.Size.y, min.y, max.y, sprite.Area.Size.y, border.y, border.w,
                            cut, sprite.Tiled);
    const uint32_t packed = Pack(tint);
    // Keeps an empty rectangle from causing a division by zero below.
    const glm::vec2 size = glm::max(place.Size, glm::vec2(1e-6f));
    // Minus a coordinate, this gives its mirror image: from 10 with size 20 it is 40, so 10
    // becomes 30.
    const glm::vec2 mirror = place.Min * 2.f + place.Size;
    for (const Piece& row : rows)
        for (const Piece& column : columns) {
            if (!cut.FillsMiddle && row.Middle && column.Middle) continue;
            const auto add = [&](float x, float y, float u, float v) {
                const glm::vec2 at(cut.FlipX ? mirror.x - x : x, cut.FlipY ? mirror.y - y : y);
                corners.push_back({glm::vec3(at, 0), {u, v}, (at - place.Min) / size, packed});
            };
            add(column.From, row.From, column.UvFrom, row.UvFrom);
            add(column.From, row.To, column.UvFrom, row.UvTo);
            add(column.To, row.To, column.UvTo, row.UvTo);
            add(column.To, row.From, column.UvTo, row.UvFrom);
        }
}

}  // namespace engine
