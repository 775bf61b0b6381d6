#pragma once
#include <cstdint>
#include <glm/vec2.hpp>
#include <memory>
#include <vector>

namespace engine {

class Face;
class Texture;

// Pictures of glyphs as distances to their outline, packed into pages of one byte a pixel. From them, the
// shader "text" makes sharp letters of any size, with an outline or a shadow where wanted. A byte is 128 on
// the outline and grows inwards by 127 over `Spread` of the font size.
class GlyphAtlas {
  public:
    static GlyphAtlas& Instance();
    static constexpr float Spread = 1.f / 8;

    struct Place {
        std::shared_ptr<Texture> Page{};  // none for a blank
        glm::vec2 UvMin{0, 0}, UvMax{0, 0};
        glm::vec2 Min{0, 0}, Max{0, 0};  // corners from the baseline's origin, as parts of font size, y up
    };
    // `size`: the font size in canvas units. Small letters have coarser pictures than large ones.
    const Place& Find(const Face& face, uint32_t glyph, float size);

  private:
    GlyphAtlas();
    ~GlyphAtlas();
    struct Page;
    struct Pages;
    std::unique_ptr<Pages> _pages;
};

}  // namespace engine
