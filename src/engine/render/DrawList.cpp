#include "engine/render/DrawList.h"

#include "engine/render/Bitmap.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/ParticleQuads.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteQuads.h"
#include "engine/render/Texture.h"

#include <array>
#include <cmath>
#include <glm/glm.hpp>

namespace engine {

DrawList::DrawList(const CameraView& camera) : Camera(camera), _fromWorld(camera.FromWorld()) {
    const glm::mat4 projection = camera.Projection();
    _slopes = {projection[0][0], projection[1][1]};
}

float DrawList::DepthOf(glm::vec3 point) const {
    // On the screen itself, widgets with the same Order are drawn in the order in which they are added.
    return Camera.IsScreen ? 0 : (_fromWorld * glm::vec4(point, 1)).z;
}

bool DrawList::MaySee(glm::vec3 center, float radius) const {
    const glm::vec3 seen = _fromWorld * glm::vec4(center, 1);
    if (seen.z + radius < Camera.Near || seen.z - radius > Camera.Far) return false;
    if (Camera.OwnProjection) return true;
    for (int i = 0; i < 2; ++i) {
        const float slope = _slopes[i];
        const float outside = Camera.Orthographic
                                  ? std::abs(seen[i]) - 1 / slope
                                  : (std::abs(seen[i]) * slope - seen.z) / std::sqrt(slope * slope + 1);
        if (outside > radius) return false;
    }
    return true;
}

void DrawList::Add(const MeshDraw& mesh) {
    if (!mesh.Mesh || !mesh.Material) return;
    if (!mesh.Material->IsTransparent() && mesh.Tint.A >= 1) {
        _solid.push_back(mesh);
        return;
    }
    const glm::vec3 center = mesh.Place * glm::vec4(mesh.Mesh->Bounds().Center(), 1);
    Item item{mesh.Order, DepthOf(center), static_cast<uint32_t>(_items.size())};
    item.Mesh = static_cast<int>(_transparent.size());
    _transparent.push_back(mesh);
    _items.push_back(item);
}

void DrawList::Add(const QuadDraw& quads) {
    if (!quads.Batch || quads.Batch->IsEmpty()) return;
    Item item{quads.Order, DepthOf(quads.Place[3]), static_cast<uint32_t>(_items.size())};
    item.Batch = static_cast<int>(_batches.size());
    _batches.push_back(quads);
    _items.push_back(item);
}

void DrawList::AddQuads(std::span<const QuadVertex> corners, const Texture* picture, const Material* material,
                        int order, glm::vec3 center) {
    Item item{order, DepthOf(center), static_cast<uint32_t>(_items.size()), material, picture};
    item.FirstCorner = static_cast<int>(_corners.size());
    item.CornerCount = static_cast<int>(corners.size());
    _corners.insert(_corners.end(), corners.begin(), corners.end());
    _items.push_back(item);
}

void DrawList::Add(const SpriteDraw& draw) {
    if (!draw.Sprite || draw.Tint.A <= 0) return;
    const Sprite& sprite = *draw.Sprite;
    const glm::vec2 size = draw.Size == glm::vec2(0) ? sprite.Area.Size / sprite.PixelsPerUnit : draw.Size;
    const glm::vec2 min = -sprite.Pivot * size, max = min + size;
    const glm::vec3 center = draw.Place * glm::vec4((min + max) / 2.f, 0, 1);
    if (sprite.Border != glm::vec4(0) || sprite.Tiled) {
        std::vector<QuadVertex> corners;
        CutSprite(corners, sprite, {min, size}, draw.Tint,
                  {1 / sprite.PixelsPerUnit, true, draw.FlipX, draw.FlipY});
        for (QuadVertex& corner : corners) corner.Position = draw.Place * glm::vec4(corner.Position, 1);
        AddQuads(corners, sprite.Picture.get(), draw.Material, draw.Order, center);
        return;
    }
    glm::vec2 a = sprite.UvMin(), b = sprite.UvMax();
    if (draw.FlipX) std::swap(a.x, b.x);
    if (draw.FlipY) std::swap(a.y, b.y);
    const uint32_t tint = Pack(draw.Tint);
    const glm::vec3 origin = draw.Place[3], right = draw.Place[0], up = draw.Place[1];
    const auto at = [&](float x, float y) { return origin + right * x + up * y; };
    const std::array<QuadVertex, 4> corners{{{at(min.x, min.y), a, {0, 0}, tint},
                                             {at(min.x, max.y), {a.x, b.y}, {0, 1}, tint},
                                             {at(max.x, max.y), b, {1, 1}, tint},
                                             {at(max.x, min.y), {b.x, a.y}, {1, 0}, tint}}};
    AddQuads(corners, sprite.Picture.get(), draw.Material, draw.Order, center);
}

namespace {

// The way from the middle of a line to its edge, for a line that is one unit wide to each side. At a bend it
// leads to the corner that both pieces share; a sharp corner is cut off.
glm::vec3 SideAt(std::span<const glm::vec3> points, size_t at, glm::vec3 toCamera) {
    constexpr float Longest = 2;
    const auto sideOf = [&](size_t from, size_t to) {
        const glm::vec3 side = glm::cross(toCamera, points[to] - points[from]);
        return glm::dot(side, side) > 0 ? glm::normalize(side) : glm::vec3(0);
    };
    const glm::vec3 before = at > 0 ? sideOf(at - 1, at) : glm::vec3(0);
    const glm::vec3 after = at + 1 < points.size() ? sideOf(at, at + 1) : glm::vec3(0);
    const glm::vec3 both = before + after;
    const float length = glm::length(both);
    if (length < 1e-3f) return before == glm::vec3(0) ? glm::vec3(0, 1, 0) : before;
    if (before == glm::vec3(0) || after == glm::vec3(0)) return both;
    return both / length * std::min(2 / length, Longest);
}

}  // namespace

void DrawList::Add(const LineDraw& line) {
    const size_t count = line.Points.size();
    if (count < 2) return;
    float length = 0;
    for (size_t i = 1; i < count; ++i) length += glm::distance(line.Points[i - 1], line.Points[i]);
    if (length <= 0) return;
    // A ribbon that turns its flat side to the camera; at a bend both pieces share their corners.
    std::vector<std::array<QuadVertex, 2>> sides;
    float passed = 0;
    for (size_t i = 0; i < count; ++i) {
        const glm::vec3 point = line.Points[i];
        if (i > 0) passed += glm::distance(line.Points[i - 1], point);
        const glm::vec3 toCamera =
            Camera.Orthographic ? -Camera.Forward() : glm::vec3(Camera.Position() - point);
        const glm::vec3 side = SideAt(line.Points, i, toCamera);
        const float part = passed / length;
        const float half = (line.WidthFrom + (line.WidthTo - line.WidthFrom) * part) / 2;
        const uint32_t tint = Pack(Lerp(line.From, line.To, part));
        sides.push_back({{{point - side * half, {part, 0}, {part, 0}, tint},
                          {point + side * half, {part, 1}, {part, 1}, tint}}});
    }
    std::vector<QuadVertex> corners;
    for (size_t i = 1; i < count; ++i)
        corners.insert(corners.end(), {sides[i - 1][0], sides[i - 1][1], sides[i][1], sides[i][0]});
    AddQuads(corners, nullptr, line.Material, line.Order, (line.Points.front() + line.Points.back()) / 2.f);
}

void DrawList::Add(const ParticleSystem& particles, const glm::mat4& place, const Material* material,
                   int order) {
    const glm::vec3 right = glm::normalize(glm::vec3(Camera.Place[0]));
    const glm::vec3 up = glm::normalize(glm::vec3(Camera.Place[1]));
    std::vector<QuadVertex> corners;
    AddParticles(corners, particles, particles.Settings.InWorld ? glm::mat4(1) : place, right, up);
    if (!corners.empty()) AddQuads(corners, nullptr, material, order, place[3]);
}

}  // namespace engine
