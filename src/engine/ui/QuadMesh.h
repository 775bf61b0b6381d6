#pragma once
#include "engine/render/QuadBatch.h"

#include <span>
#include <vector>

namespace engine {

// The quads of one graphic, in the space of its rectangle. They are kept until the graphic changes.
class QuadMesh {
  public:
    // Whether quads have a colour or material of their own in place of the graphic's, such as a coloured word
    // or a picture between letters.
    struct Kept {
        bool Color = false, Material = false;
        friend bool operator==(const Kept&, const Kept&) = default;
    };
    struct Part {
        QuadStyle Style{};
        Kept Own{};
        std::vector<QuadVertex> Corners{};
    };

    void Clear() { _parts.clear(); }
    void Add(const QuadStyle& style, std::span<const QuadVertex> corners, Kept own);
    void Add(const QuadStyle& style, std::span<const QuadVertex> corners) { Add(style, corners, {}); }
    void Add(const QuadStyle& style, const Rect& place, glm::vec2 uvMin, glm::vec2 uvMax, Color color = {});
    const std::vector<Part>& Parts() const { return _parts; }

  private:
    std::vector<Part> _parts{};
};

}  // namespace engine
