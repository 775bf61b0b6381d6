/*
 * Makes distance pictures of glyphs when they are first asked for, and keeps them in textures.
 * Find looks a glyph up by face, drawn size and number; on a miss it has the face draw it, turns
 * the grey picture into distances, packs that into the newest page and notes where it lies.
 * Nothing is ever removed, and the map does not move its entries, so a Place that was handed out
 * stays valid while others are added.
 */
#include "engine/text/GlyphAtlas.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <unordered_map>

#define STBRP_STATIC
#define STB_RECT_PACK_IMPLEMENTATION
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#include <stb/stb_rect_pack.h>
#pragma GCC diagnostic pop

#include "engine/render/Texture.h"
#include "engine/text/Face.h"

namespace engine {
namespace {

constexpr int PageSize = 1024;
// With the widest border of 12 pixels on each side and the gap of one, a picture of 512 takes 537
// pixels, so it fits into an empty page.
constexpr int LargestPicture = PageSize / 2;
constexpr int Sizes[] = {24, 48, 96};  // font sizes in pixels at which glyphs are drawn

// A picture may be enlarged by a fifth before the next size is taken: 28 uses 24, 30 uses 48, and
// whatever is above 57.6 uses 96.
int SizeFor(float size) {
    for (const int drawn : Sizes)
        if (size <= static_cast<float>(drawn) * 1.2f) return drawn;
    return Sizes[std::size(Sizes) - 1];
}

constexpr float Far = 1e20f;

// Squared distances to the nearest set cell, along one line (Felzenszwalb and Huttenlocher's lower envelope
// of parabolas). A cell with the value Far counts as not set.
class DistanceLine {
  public:
    // The bounds have one entry more than the cells, for the end of the last parabola. The halves
    // save a division at each crossing.
    explicit DistanceLine(int longest)
        : _in(static_cast<size_t>(longest)),
          _halves(static_cast<size_t>(longest)),
          _bounds(static_cast<size_t>(longest) + 1),
          _roots(static_cast<size_t>(longest)) {
        for (size_t i = 1; i < _halves.size(); ++i) _halves[i] = 0.5f / static_cast<float>(i);
    }

    // Works in place on `count` cells that lie `stride` apart; `count` must not exceed `longest`.
    // The first loop collects the parabolas that are lowest somewhere, the second reads the lowest
    // one at each cell. The heights are copied first, because the second loop overwrites cells
    // whose old values it still needs.
    void Run(float* cells, int count, ptrdiff_t stride) {
        size_t used = 0;
        for (int q = 0; q < count; ++q) {
            const float height = _in[static_cast<size_t>(q)] = cells[q * stride];
            if (height >= Far) continue;
            float cut = -Far;
            for (; used > 0; --used) {
                const int r = _roots[used - 1];
                // Where the parabolas of r and q cross. With height 0 at r = 2 and height 4 at q =
                // 6, that is 4 / 8 + 4 = 4.5, and both are 6.25 there. If this is not beyond the
                // start of r's stretch, r is lowest nowhere and is dropped.
                cut =
                    (height - In(r)) * _halves[static_cast<size_t>(q - r)] + static_cast<float>(q + r) * 0.5f;
                if (cut > _bounds[used - 1]) break;
            }
            _roots[used] = q;
            _bounds[used] = used == 0 ? -Far : cut;
            ++used;
        }
        // A line without a set cell stays Far; the pass in the other direction fills it.
        if (used == 0) return;
        _bounds[used] = Far;
        size_t k = 0;
        for (int q = 0; q < count; ++q) {
            while (_bounds[k + 1] < static_cast<float>(q)) ++k;
            const int r = _roots[k];
            cells[q * stride] = In(r) + static_cast<float>((q - r) * (q - r));
        }
    }

  private:
    float In(int i) const { return _in[static_cast<size_t>(i)]; }
    std::vector<float> _in, _halves, _bounds;
    std::vector<int> _roots;
};

// Distance to the outline for each pixel, with `pad` pixels around. The grey of a pixel at the edge tells how
// far the outline lies from its middle.
std::vector<uint8_t> Distances(const Face::Picture& picture, int pad, int width, int height) {
    const auto row = static_cast<size_t>(width), margin = static_cast<size_t>(pad);
    std::vector<float> outside(row * static_cast<size_t>(height), Far), inside(outside.size(), 0);
    const auto inkWidth = static_cast<size_t>(picture.Width), inkHeight = static_cast<size_t>(picture.Height);
    for (size_t y = 0; y < inkHeight; ++y)
        for (size_t x = 0; x < inkWidth; ++x) {
            // A grey of 0.25 puts the outline 0.25 pixels away on the outside, 0.75 the same on
            // the inside. Both grids hold squares, so the sign is lost and the grid tells the
            // side. Pixels without ink keep their start values: Far from ink, and 0 from the
            // background.
            const float grey = static_cast<float>(picture.Grey[y * inkWidth + x]) / 255.f;
            if (grey <= 0) continue;
            const size_t at = (y + margin) * row + x + margin;
            const float distance = 0.5f - grey;
            outside[at] = grey >= 1 ? 0 : distance > 0 ? distance * distance : 0;
            inside[at] = grey >= 1 ? Far : distance < 0 ? distance * distance : 0;
        }
    DistanceLine line(std::max(width, height));
    // Squared distances along columns and rows simply add up, so two passes of single lines give
    // the distance in the plane.
    for (auto* grid : {&outside, &inside}) {
        for (int x = 0; x < width; ++x) line.Run(grid->data() + x, height, width);
        for (size_t start = 0; start < grid->size(); start += row) line.Run(grid->data() + start, width, 1);
    }
    std::vector<uint8_t> bytes(outside.size());
    // The border is just wide enough for the fall from 128 to 1. With a border of 3 pixels, a
    // distance of 1 inside gives 128.5 + 42.3, stored as 170, and 3 outside gives 1.
    const float scale = 127.f / static_cast<float>(pad);
    for (size_t i = 0; i < bytes.size(); ++i) {
        const float distance = std::sqrt(outside[i]) - std::sqrt(inside[i]);
        bytes[i] = static_cast<uint8_t>(std::clamp(128.5f - distance * scale, 0.f, 255.f));
    }
    return bytes;
}

}  // namespace

// The packer keeps pointers into itself and into the nodes, so a page must not be moved or copied;
// that is why Pages holds it by pointer.
struct GlyphAtlas::Page {
    std::shared_ptr<Texture> Pixels = std::make_shared<Texture>(PageSize, PageSize, TextureKind::Coverage);
    std::vector<stbrp_node> Nodes = std::vector<stbrp_node>(PageSize);
    stbrp_context Packer{};

    Page() {
        Pixels->SetFilter(TextureFilter::Smooth);
        stbrp_init_target(&Packer, PageSize, PageSize, Nodes.data(), PageSize);
    }
};
struct GlyphAtlas::Pages {
    std::vector<std::unique_ptr<Page>> All{};
    std::unordered_map<uint64_t, Place> Known{};
};

GlyphAtlas::GlyphAtlas() : _pages(std::make_unique<Pages>()) {}
GlyphAtlas::~GlyphAtlas() = default;

GlyphAtlas& GlyphAtlas::Instance() {
    static GlyphAtlas atlas;
    return atlas;
}

const GlyphAtlas::Place& GlyphAtlas::Find(const Face& face, uint32_t glyph, float size) {
    int drawn = SizeFor(size);
    // The drawn size is at most 96 and fits the eight bits between glyph and face. The key is made
    // before a wide glyph is drawn coarser, so that glyph is found again under the size first
    // chosen.
    const uint64_t key =
        static_cast<uint64_t>(face.Number()) << 40 | static_cast<uint64_t>(drawn) << 32 | glyph;
    // The entry is made before drawing, so a blank stays as a Place without a page and is not
    // drawn again.
    const auto [known, isNew] = _pages->Known.try_emplace(key);
    Place& place = known->second;
    if (!isNew) return place;
    Face::Picture picture = face.Draw(glyph, drawn);
    // Some characters are whole sentences, and as wide: they are drawn coarser.
    for (; std::max(picture.Width, picture.Height) > LargestPicture; picture = face.Draw(glyph, drawn))
        drawn /= 2;
    if (picture.Grey.empty()) return place;
    const int pad = static_cast<int>(static_cast<float>(drawn) * Spread);
    const int width = picture.Width + 2 * pad, height = picture.Height + 2 * pad;
    // The extra pixel keeps neighbours apart, since smooth filtering mixes adjoining pixels.
    stbrp_rect rect{0, width + 1, height + 1, 0, 0, 0};
    if (_pages->All.empty() || !stbrp_pack_rects(&_pages->All.back()->Packer, &rect, 1)) {
        _pages->All.push_back(std::make_unique<Page>());
        if (!stbrp_pack_rects(&_pages->All.back()->Packer, &rect, 1)) return place;
    }
    // Textures count rows from the bottom.
    const std::vector<uint8_t> bytes = Distances(picture, pad, width, height);
    std::vector<uint8_t> upright(bytes.size());
    for (int y = 0; y < height; ++y)
        std::copy_n(bytes.begin() + static_cast<ptrdiff_t>(y) * width, width,
                    upright.begin() + static_cast<ptrdiff_t>(height - 1 - y) * width);
    const Page& page = *_pages->All.back();
    page.Pixels->SetCoverage(rect.x, rect.y, width, height, upright.data());
    // This is the size really used, after any halving. At 48 the border is 6, so a picture with
    // Left 3 and Width 20 reaches from -3 / 48 to 29 / 48 of the font size.
    const float em = static_cast<float>(drawn);
    place.Page = page.Pixels;
    place.UvMin = glm::vec2(rect.x, rect.y) / static_cast<float>(PageSize);
    place.UvMax = glm::vec2(rect.x + width, rect.y + height) / static_cast<float>(PageSize);
    place.Min = glm::vec2(picture.Left - pad, picture.Top - picture.Height - pad) / em;
    place.Max = glm::vec2(picture.Left + picture.Width + pad, picture.Top + pad) / em;
    return place;
}

}  // namespace engine
