/*
 * Packs pictures into square textures, counting room in cells of Grid pixels. Add asks the packer
 * of each page in turn and makes a new page when none has room. It then uploads the picture with
 * its margin, but returns the area without it. Room is never given back, and each Place shares
 * ownership of its page's texture.
 */
#include "engine/render/Atlas.h"

#include "engine/render/Bitmap.h"
#include "engine/render/Texture.h"

#include <algorithm>

#define STB_RECT_PACK_IMPLEMENTATION
#define STBRP_STATIC
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#include <stb/stb_rect_pack.h>
#pragma GCC diagnostic pop

namespace engine {
namespace {

// Mipmaps mix neighbouring pixels. So each picture gets a margin of at least 4 pixels that repeats its edge,
// and begins at a multiple of 4.
constexpr int Margin = 4;
constexpr int Grid = 4;

// The cells that a side takes with both margins, rounded up: 10 pixels need 18, so 5 cells or 20
// pixels.
int OnGrid(int size) { return (size + 2 * Margin + Grid - 1) / Grid; }

// The margin at the right and top also fills the last cell: a width of 10 becomes 4 + 10 + 6. The
// picture must not be empty, since its edge pixels are read.
Bitmap Spread(const Bitmap& picture) {
    Bitmap spread(OnGrid(picture.Width()) * Grid, OnGrid(picture.Height()) * Grid);
    for (int y = 0; y < spread.Height(); ++y) {
        const auto* from =
            reinterpret_cast<const uint32_t*>(picture.Row(std::clamp(y - Margin, 0, picture.Height() - 1)));
        auto* to = reinterpret_cast<uint32_t*>(spread.Row(y));
        std::fill_n(to, Margin, from[0]);
        std::copy_n(from, picture.Width(), to + Margin);
        std::fill(to + Margin + picture.Width(), to + spread.Width(), from[picture.Width() - 1]);
    }
    return spread;
}

}  // namespace

// The packer keeps pointers into `Nodes` and into itself, so a page must not move; hence the
// unique_ptr in `_pages`. One node per column of cells lets it place pictures at every column.
struct Atlas::Page {
    explicit Page(int size)
        : Picture(std::make_shared<Texture>(size, size)), Nodes(static_cast<size_t>(size) / Grid) {
        Picture->SetFilter(TextureFilter::Mipmaps);
        Picture->SetName("atlas");
        stbrp_init_target(&Packer, size / Grid, size / Grid, Nodes.data(), static_cast<int>(Nodes.size()));
    }
    std::shared_ptr<Texture> Picture;
    std::vector<stbrp_node> Nodes;
    stbrp_context Packer{};
};

Atlas::Atlas(int pageSize) : _pageSize(pageSize) {}
Atlas::~Atlas() = default;

// The sides are tested first, which keeps the product small. 512 by 128 just fits, 512 by 129 does
// not.
bool Atlas::Fits(const Bitmap& picture) {
    return !picture.IsEmpty() && picture.Width() <= LargestSide && picture.Height() <= LargestSide &&
           picture.Width() * picture.Height() <= MostPixels;
}

Atlas::Place Atlas::Add(const Bitmap& picture, const std::function<Bitmap()>& again) {
    stbrp_rect rect{};
    rect.w = OnGrid(picture.Width());
    rect.h = OnGrid(picture.Height());
    Page* page = nullptr;
    for (const auto& candidate : _pages)
        if (stbrp_pack_rects(&candidate->Packer, &rect, 1) != 0) {
            page = candidate.get();
            break;
        }
    if (!page) {
        // A new page is never smaller than the picture with its margin, so the packing below needs
        // no check.
        const int needed = std::max(rect.w, rect.h) * Grid;
        const int size = _pages.empty() ? _pageSize : _pageSize / 2;
        page = _pages.emplace_back(std::make_unique<Page>(std::max(size, needed))).get();
        stbrp_pack_rects(&page->Packer, &rect, 1);
    }
    const int left = rect.x * Grid + Margin, bottom = rect.y * Grid + Margin;
    Texture::ReadAgain spreadAgain;
    // The texture holds the picture with its margin, so a picture that is read again has to be
    // spread too.
    if (again) spreadAgain = [again] { return Spread(again()); };
    page->Picture->SetPart(rect.x * Grid, rect.y * Grid, Spread(picture), std::move(spreadAgain));
    return {page->Picture, {{left, bottom}, {picture.Width(), picture.Height()}}};
}

Atlas& Atlas::Shared() {
    static Atlas atlas;
    return atlas;
}

}  // namespace engine
