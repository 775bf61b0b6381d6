/*
 * Collects quads into runs, each of which is one draw call with one style. Add computes the area
 * that the new corners cover, Find picks a run that can take them without changing what hides
 * what, and the corners are appended there. Contents keeps a checksum until Add or Clear changes
 * the batch.
 */
#include "engine/render/QuadBatch.h"

#include "engine/core/Log.h"
#include "engine/render/Bitmap.h"
#include "engine/render/Material.h"
#include "engine/render/Texture.h"
#include "engine/render/gl/Context.h"

#include <algorithm>
#include <array>
#include <glm/glm.hpp>

namespace engine {
namespace {

constexpr size_t DeepestLookBack = 8;
constexpr size_t MostAreas = 64;  // covered areas that a run keeps apart; further ones are joined

// Areas that only touch don't overlap, so neighbouring tiles don't block each other.
bool Overlap(const Rect& a, const Rect& b) {
    return a.Min.x < b.Max().x && b.Min.x < a.Max().x && a.Min.y < b.Max().y && b.Min.y < a.Max().y;
}

Rect Join(const Rect& a, const Rect& b) {
    const glm::vec2 min = glm::min(a.Min, b.Min);
    return {min, glm::max(a.Max(), b.Max()) - min};
}

}  // namespace

QuadBatch::~QuadBatch() {
    // Names belong to the context that made them; in another one, the same numbers could be
    // someone else's objects.
    if (_context == 0 || _context != gl::Context()) return;
    glDeleteVertexArrays(1, &_native[0]);
    glDeleteBuffers(1, &_native[1]);
}

void QuadBatch::Clear() {
    for (size_t i = 0; i < _used; ++i) {
        // Lets go of the texture and material, while the vectors keep their memory for the next
        // filling.
        _runs[i].Style = {};
        _runs[i].Corners.clear();
        _runs[i].Covered.clear();
    }
    _used = 0;
    _quads = 0;
    _contents.reset();
}

QuadBatch::Run& QuadBatch::Find(const QuadStyle& style, const Rect& covered) {
    for (size_t back = 0; back < std::min(_used, DeepestLookBack); ++back) {
        Run& run = _runs[_used - 1 - back];
        // Tested before the overlap, because a quad added to the end of a run is still drawn over
        // that run's earlier quads. Going further back past an overlapping run would put the new
        // quad beneath it.
        if (run.Style == style) return run;
        const bool hides = std::any_of(run.Covered.begin(), run.Covered.end(),
                                       [&](const Rect& area) { return Overlap(area, covered); });
        if (hides) break;
    }
    if (_used == _runs.size()) _runs.emplace_back();
    Run& run = _runs[_used++];
    run.Style = style;
    return run;
}

void QuadBatch::Add(const QuadStyle& style, std::span<const QuadVertex> corners) {
    Check(corners.size() % 4 == 0, "A quad has four corners");
    if (corners.empty()) return;
    glm::vec2 min = corners[0].Position, max = min;
    for (const QuadVertex& corner : corners) {
        min = glm::min(min, glm::vec2(corner.Position));
        max = glm::max(max, glm::vec2(corner.Position));
    }
    // One box stands for all corners of the call, so widely scattered quads in one call block more
    // joining than separate calls would.
    const Rect covered{min, max - min};
    Run& run = Find(style, covered);
    run.Corners.insert(run.Corners.end(), corners.begin(), corners.end());
    // A joined area may cover too much. That can cost extra draw calls, but never the right order.
    if (run.Covered.size() < MostAreas)
        run.Covered.push_back(covered);
    else
        run.Covered.back() = Join(run.Covered.back(), covered);
    _quads += static_cast<int>(corners.size() / 4);
    _contents.reset();
}

const Sum& QuadBatch::Contents() const {
    if (_contents) return *_contents;
    Sum& sum = _contents.emplace();
    // Eight floats without padding, as padding bytes have no defined value and would spoil a
    // checksum.
    static_assert(sizeof(QuadVertex) == 8 * sizeof(float));
    for (size_t i = 0; i < _used; ++i) {
        sum.Add(std::span<const QuadVertex>(_runs[i].Corners));
        // No clip counts as a size of -1, which differs from a clip of size 0.
        sum.Add(_runs[i].Style.Clip.value_or(Rect{{0, 0}, {-1, -1}}));
    }
    return sum;
}

void QuadBatch::Add(const QuadStyle& style, const Rect& place, glm::vec2 uvMin, glm::vec2 uvMax, Color tint) {
    const glm::vec2 a = place.Min, b = place.Max();
    const uint32_t packed = Pack(tint);
    const std::array<QuadVertex, 4> corners{{{{a.x, a.y, 0}, uvMin, {0, 0}, packed},
                                             {{a.x, b.y, 0}, {uvMin.x, uvMax.y}, {0, 1}, packed},
                                             {{b.x, b.y, 0}, uvMax, {1, 1}, packed},
                                             {{b.x, a.y, 0}, {uvMax.x, uvMin.y}, {1, 0}, packed}}};
    Add(style, corners);
}

}  // namespace engine
