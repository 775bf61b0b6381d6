#pragma once
#include "engine/core/Color.h"
#include "engine/core/RectTransform.h"
#include "engine/render/Sum.h"

#include <cstdint>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <memory>
#include <optional>
#include <span>
#include <vector>

namespace engine {

class Material;
class Texture;

struct QuadVertex {
    glm::vec3 Position{0};
    glm::vec2 Uv{0, 0};
    glm::vec2 Local{0, 0};  // for materials: 0 to 1 across the widget, or other values that the shader needs
    uint32_t Tint = 0xffffffff;  // Pack(Color)
};

// The common properties of the quads in one draw call.
struct QuadStyle {
    std::shared_ptr<const engine::Texture> Texture{};    // none: white
    std::shared_ptr<const engine::Material> Material{};  // none: the plain picture
    std::optional<Rect> Clip{};                          // in the batch's own space
    friend bool operator==(const QuadStyle&, const QuadStyle&) = default;
};

// Flat pictures and letters for the screen. A batch that is kept and not written to sends no vertices again.
// Quads look as if they were drawn in the order in which they were added. A quad joins one of the last 8 draw
// calls if that has the same style, and if the quad overlaps nothing in the draw calls after it.
class QuadBatch {
  public:
    QuadBatch() = default;
    ~QuadBatch();
    QuadBatch(const QuadBatch&) = delete;
    QuadBatch& operator=(const QuadBatch&) = delete;

    void Clear();
    // Four corners a quad: bottom left, top left, top right, bottom right.
    void Add(const QuadStyle& style, std::span<const QuadVertex> corners);
    // Adds an upright rectangle.
    void Add(const QuadStyle& style, const Rect& place, glm::vec2 uvMin, glm::vec2 uvMax, Color tint);

    bool IsEmpty() const { return _quads == 0; }
    int QuadCount() const { return _quads; }
    int RunCount() const { return static_cast<int>(_used); }  // draw calls that it takes
    const Sum& Contents() const;  // a checksum of corners and clips, not of the look of textures

  private:
    friend class Painter;
    struct Run {
        QuadStyle Style{};
        std::vector<QuadVertex> Corners{};
        std::vector<Rect> Covered{};  // areas: a quad that overlaps one of them can't join an earlier run
    };
    Run& Find(const QuadStyle& style, const Rect& covered);

    std::vector<Run> _runs{};  // runs beyond `_used` are empty, but keep their memory
    size_t _used = 0;
    int _quads = 0;
    mutable uint32_t _native[2] = {0, 0}, _context = 0;
    mutable std::optional<Sum> _contents{}, _handedOver{};  // checksums: quads now, quads on the GPU
};

}  // namespace engine
