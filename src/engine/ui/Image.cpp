/*
 * Turns a picture into quads and tells the layout the picture's size. Build fits the rectangle,
 * picks the picture's coordinates and then takes one of four ways: a radial fill, a straight fill,
 * nine parts with borders, or a single quad. A fill comes before borders, so a filled picture is
 * drawn without them. The setters of sprite and fill amount make no quads, they only mark the
 * graphic for the next Build.
 */
#include "engine/ui/Image.h"

#include "engine/authored/Registry.h"
#include "engine/core/Object.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/ui/QuadMesh.h"

#include <algorithm>
#include <cmath>

namespace engine {

AUTHORED(Image, Graphic, Fill, From, Clockwise, KeepShape, Mirrored, Border, BorderScale, SetNativeSize)
    .Property("Sprite", &Image::Sprite, &Image::SetSprite)
    .Property("FillAmount", &Image::FillAmount, &Image::SetFillAmount);
AUTHORED(TouchArea, Graphic);

void Image::SetSprite(std::shared_ptr<engine::Sprite> sprite) {
    if (sprite == _sprite) return;
    const glm::vec2 before = OwnSize();
    _sprite = std::move(sprite);
    MarkDirty();
    // Pictures with borders have an own size of 0, so swapping one for another doesn't disturb the
    // layout.
    if (OwnSize() != before && Host().IsActiveInTree()) Layout::MarkDirty(Host());
}

void Image::SetFillAmount(float amount) {
    amount = std::clamp(amount, 0.f, 1.f);
    if (amount == _fill) return;
    _fill = amount;
    MarkDirty();
}

// A single side of Border that isn't 0 is enough to replace all four of the sprite's borders.
glm::vec4 Image::Borders() const { return _sprite && Border == glm::vec4(0) ? _sprite->Border : Border; }
glm::vec2 Image::OwnSize() const {
    return _sprite && Borders() == glm::vec4(0) ? _sprite->Size() : glm::vec2(0);
}
float Image::PreferredWidth() const { return OwnSize().x; }
float Image::PreferredHeight(float) const { return OwnSize().y; }

void Image::SetNativeSize() {
    if (_sprite && Host().Rect()) Host().Rect()->SetSize(_sprite->Size());
}

void Image::Build(QuadMesh& mesh) {
    Rect place = Host().Rect()->Local();
    if (KeepShape && _sprite && _sprite->Size().x > 0 && _sprite->Size().y > 0) {
        // A picture of 100 by 50 in a rectangle of 200 by 200 gets the scale 2 and is drawn 200 by
        // 100, in the middle.
        const float scale = std::min(place.Size.x / _sprite->Size().x, place.Size.y / _sprite->Size().y);
        const glm::vec2 size = _sprite->Size() * scale;
        place = {place.Center() - size / 2.f, size};
    }
    glm::vec2 uvMin = _sprite ? _sprite->UvMin() : glm::vec2(0);
    glm::vec2 uvMax = _sprite ? _sprite->UvMax() : glm::vec2(1);
    const QuadStyle style{_sprite ? _sprite->Picture : nullptr};
    if (Mirrored) std::swap(uvMin.x, uvMax.x);
    if (Fill == FillMode::Radial) {
        BuildRadial(mesh, place, uvMin, uvMax);
    } else if (Fill == FillMode::Straight) {
        const int axis = From == FillFrom::Left || From == FillFrom::Right ? 0 : 1;
        const bool atStart = From == FillFrom::Left || From == FillFrom::Bottom;
        // At a fill of 0.25 a width of 200 loses 150. The picture's coordinates lose the same
        // share, so the picture is cut off, not squeezed. For a mirrored picture uvCut is
        // negative, which keeps this right.
        const float cut = place.Size[axis] * (1 - _fill), uvCut = (uvMax[axis] - uvMin[axis]) * (1 - _fill);
        place.Size[axis] -= cut;
        if (atStart) {
            uvMax[axis] -= uvCut;
        } else {
            place.Min[axis] += cut;
            uvMin[axis] += uvCut;
        }
        if (_fill > 0) mesh.Add(style, place, uvMin, uvMax);
    } else if (_sprite && Borders() != glm::vec4(0)) {
        BuildSliced(mesh, place);
    } else {
        mesh.Add(style, place, uvMin, uvMax);
    }
}

// Nine parts: the corners keep their size, the edges stretch along one axis.
void Image::BuildSliced(QuadMesh& mesh, const Rect& place) const {
    const glm::vec4 border = Borders();
    const glm::vec2 size = _sprite->Size(), uvMin = _sprite->UvMin(), uvSize = _sprite->UvMax() - uvMin;
    float at[2][4], uv[2][4];
    for (int axis = 0; axis < 2; ++axis) {
        const float low = border[axis], high = border[axis + 2];
        // If the rectangle is too small for both borders, they shrink together.
        const float shrink =
            std::min(1.f, place.Size[axis] / std::max((low + high) * BorderScale, 1e-3f)) * BorderScale;
        const float start = place.Min[axis], end = place.Max()[axis];
        // Two borders of 20 in a width of 30, with a BorderScale of 1, shrink by 0.75 to 15 each.
        // The middle then has no width and is skipped below.
        const float ends[4] = {start, start + low * shrink, end - high * shrink, end};
        const float parts[4] = {0, low / size[axis], 1 - high / size[axis], 1};
        for (int i = 0; i < 4; ++i) {
            at[axis][i] = ends[i];
            uv[axis][i] = uvMin[axis] + uvSize[axis] * parts[i];
        }
    }
    // The coordinates were read anew from the sprite, so the swap in Build doesn't reach them.
    if (Mirrored) std::reverse(std::begin(uv[0]), std::end(uv[0]));
    for (int y = 0; y < 3; ++y)
        for (int x = 0; x < 3; ++x) {
            const Rect part{{at[0][x], at[1][y]}, {at[0][x + 1] - at[0][x], at[1][y + 1] - at[1][y]}};
            if (part.Size.x <= 0 || part.Size.y <= 0) continue;
            mesh.Add({_sprite->Picture}, part, {uv[0][x], uv[1][y]}, {uv[0][x + 1], uv[1][y + 1]});
        }
}

// A slice of a pie, as a fan around the middle that is cut at the rectangle's edges.
void Image::BuildRadial(QuadMesh& mesh, const Rect& place, glm::vec2 uvMin, glm::vec2 uvMax) const {
    if (_fill <= 0) return;
    constexpr float Turn = 6.28318531f;
    // Where the fill begins: parts of a full turn, clockwise from the top.
    const float begin = From == FillFrom::Top      ? 0
                        : From == FillFrom::Right  ? 0.25f
                        : From == FillFrom::Bottom ? 0.5f
                                                   : 0.75f;
    const auto vertex = [&](float part) {
        const float angle = (begin + (Clockwise ? part : -part)) * Turn;
        const glm::vec2 way(std::sin(angle), std::cos(angle));
        // Stretches the direction until it meets the edge of a square from 0 to 1. In a square the
        // corners lie at the same parts of a turn for rectangles of any shape: an eighth clockwise
        // from the top gives (1, 1).
        const glm::vec2 edge = way / std::max(std::abs(way.x), std::abs(way.y)) * 0.5f + 0.5f;
        return QuadVertex{{place.Min + edge * place.Size, 0}, uvMin + edge * (uvMax - uvMin), edge};
    };
    const QuadVertex middle{{place.Center(), 0}, (uvMin + uvMax) / 2.f, {0.5f, 0.5f}};
    std::vector<float> cuts{0};
    // The fill begins in the middle of an edge, so the corners come at 0.125, 0.375, 0.625 and
    // 0.875 whichever edge that is. Without these cuts the fan would slice off the corners.
    for (float corner = 0.125f; corner < 1; corner += 0.25f)
        cuts.push_back(corner);  // where the fan turns around a corner
    const QuadStyle style{_sprite ? _sprite->Picture : nullptr};
    // A fill of 0.5 makes three quads: 0 to 0.125, 0.125 to 0.375 and 0.375 to 0.5.
    for (size_t i = 0; i < cuts.size() && cuts[i] < _fill; ++i) {
        const float end = std::min(_fill, i + 1 < cuts.size() ? cuts[i + 1] : 1);
        // The mesh takes four corners and a slice has three, so a point partway along the edge is
        // added.
        const QuadVertex corners[4] = {middle, vertex(cuts[i]), vertex((cuts[i] + end) / 2), vertex(end)};
        mesh.Add(style, corners);
    }
}

}  // namespace engine
