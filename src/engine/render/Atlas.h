#pragma once
#include "engine/core/RectTransform.h"

#include <functional>
#include <memory>
#include <vector>

namespace engine {

class Bitmap;
class Texture;

// Packs small pictures into few large textures, so that widgets draw in few batches. The first page takes
// what is loaded first, mostly pictures that the interface always needs; later pages have half its side.
class Atlas {
  public:
    explicit Atlas(int pageSize = 2048);
    ~Atlas();

    struct Place {
        std::shared_ptr<Texture> Page{};
        Rect Area{};
    };
    static constexpr int LargestSide = 512;
    static constexpr int MostPixels = 256 * 256;  // a larger picture would save one batch and cost much room
    static bool Fits(const Bitmap& picture);
    Place Add(const Bitmap& picture, const std::function<Bitmap()>& again = {});

    static Atlas& Shared();

  private:
    struct Page;
    int _pageSize;
    std::vector<std::unique_ptr<Page>> _pages{};
};

}  // namespace engine
