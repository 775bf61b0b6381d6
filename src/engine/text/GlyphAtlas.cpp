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
#include "engine/text/Font.h"

namespace engine {
namespace {

constexpr int PageSize = 1024;
constexpr int Sizes[] = {24, 48, 96};  // pixels of the em that a glyph is drawn at

int SizeFor(float size) {
    for (const int drawn : Sizes)
        if (size <= static_cast<float>(drawn) * 1.2f) return drawn;
    return Sizes[std::size(Sizes) - 1];
}

// Squared distances to the nearest set cell, along one line (Felzenszwalb and Huttenlocher's lower envelope
// of parabolas).
class DistanceLine {
  public:
    explicit DistanceLine(int longest)
        : _in(static_cast<size_t>(longest)),
          _bounds(static_cast<size_t>(longest) + 1),
          _roots(static_cast<size_t>(longest)) {}

    void Run(float* cells, int count, int stride) {
        constexpr float Far = 1e20f;
        for (int i = 0; i < count; ++i) _in[static_cast<size_t>(i)] = cells[i * stride];
        int k = 0;
        _roots[0] = 0;
        _bounds[0] = -Far;
        _bounds[1] = Far;
        for (int q = 1; q < count; ++q) {
            float cut = 0;
            for (;; --k) {
                const int r = _roots[static_cast<size_t>(k)];
                cut = (In(q) - In(r) + static_cast<float>(q * q - r * r)) / static_cast<float>(2 * (q - r));
                if (cut > _bounds[static_cast<size_t>(k)] || k == 0) break;
            }
            if (cut > _bounds[static_cast<size_t>(k)]) ++k;
            _roots[static_cast<size_t>(k)] = q;
            _bounds[static_cast<size_t>(k)] = k == 0 ? -Far : cut;
            _bounds[static_cast<size_t>(k) + 1] = Far;
        }
        k = 0;
        for (int q = 0; q < count; ++q) {
            while (_bounds[static_cast<size_t>(k) + 1] < static_cast<float>(q)) ++k;
            const int r = _roots[static_cast<size_t>(k)];
            cells[q * stride] = In(r) + static_cast<float>((q - r) * (q - r));
        }
    }

  private:
    float In(int i) const { return _in[static_cast<size_t>(i)]; }
    std::vector<float> _in, _bounds;
    std::vector<int> _roots;
};

// Distance to the outline for each pixel, with `pad` pixels around; the grey of the edge places it between
// pixels.
std::vector<uint8_t> Distances(const Face::Picture& picture, int pad, int width, int height) {
    constexpr float Far = 1e20f;
    std::vector<float> outside(static_cast<size_t>(width * height), Far), inside(outside.size(), 0);
    for (int y = 0; y < picture.Height; ++y)
        for (int x = 0; x < picture.Width; ++x) {
            const float grey =
                static_cast<float>(picture.Grey[static_cast<size_t>(y * picture.Width + x)]) / 255.f;
            if (grey <= 0) continue;
            const auto at = static_cast<size_t>((y + pad) * width + x + pad);
            const float distance = 0.5f - grey;
            outside[at] = grey >= 1 ? 0 : distance > 0 ? distance * distance : 0;
            inside[at] = grey >= 1 ? Far : distance < 0 ? distance * distance : 0;
        }
    DistanceLine line(std::max(width, height));
    for (auto* grid : {&outside, &inside}) {
        for (int x = 0; x < width; ++x) line.Run(grid->data() + x, height, width);
        for (int y = 0; y < height; ++y) line.Run(grid->data() + y * width, width, 1);
    }
    std::vector<uint8_t> bytes(outside.size());
    for (size_t i = 0; i < bytes.size(); ++i) {
        const float distance = std::sqrt(outside[i]) - std::sqrt(inside[i]);
        bytes[i] = static_cast<uint8_t>(
            std::clamp(std::lround(128.f - distance * 127.f / static_cast<float>(pad)), 0L, 255L));
    }
    return bytes;
}

}  // namespace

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
    const int drawn = SizeFor(size);
    const uint64_t key =
        static_cast<uint64_t>(face.Number()) << 40 | static_cast<uint64_t>(drawn) << 32 | glyph;
    const auto [known, isNew] = _pages->Known.try_emplace(key);
    Place& place = known->second;
    if (!isNew) return place;
    const Face::Picture picture = face.Draw(glyph, drawn);
    if (picture.Grey.empty()) return place;
    const int pad = static_cast<int>(static_cast<float>(drawn) * Spread);
    const int width = picture.Width + 2 * pad, height = picture.Height + 2 * pad;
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
    const float em = static_cast<float>(drawn);
    place.Page = page.Pixels;
    place.UvMin = glm::vec2(rect.x, rect.y) / static_cast<float>(PageSize);
    place.UvMax = glm::vec2(rect.x + width, rect.y + height) / static_cast<float>(PageSize);
    place.Min = glm::vec2(picture.Left - pad, picture.Top - picture.Height - pad) / em;
    place.Max = glm::vec2(picture.Left + picture.Width + pad, picture.Top + pad) / em;
    return place;
}

}  // namespace engine
