/*
 * Resamples a texture's pixels to a new size, by picking one source pixel or by blending four.
 * Both public functions lead to ThreadedScale, which puts the pixels into a Scaling, lets threads
 * fill separate bands of target rows, and writes the texture once all have finished. The threads
 * share the Scaling without a lock: they only read From, the sizes and the ratios, and no two
 * write the same row.
 */
#include "foundation/pictures/TextureScale.h"

#include "engine/render/Texture.h"

#include <algorithm>
#include <cmath>
#include <thread>
#include <vector>

namespace {

using engine::Color;

// Both buffers are stored row by row: in a source 4 wide, pixel (1, 2) is at index 2 * 4 + 1 = 9.
struct Scaling {
    std::vector<Color> From{}, To{};
    int Width = 0, Height = 0, NewWidth = 0;
    float RatioX = 1, RatioY = 1;

    const Color& Source(int x, int y) const { return From[Place(x, y, Width)]; }
    Color& Target(int x, int y) { return To[Place(x, y, NewWidth)]; }

  private:
    static size_t Place(int x, int y, int width) {
        return static_cast<size_t>(y) * static_cast<size_t>(width) + static_cast<size_t>(x);
    }
};

Color ColorLerpUnclamped(Color a, Color b, float t) {
    return {a.R + (b.R - a.R) * t, a.G + (b.G - a.G) * t, a.B + (b.B - a.B) * t, a.A + (b.A - a.A) * t};
}

void PointScale(Scaling& s, int start, int end) {
    for (int y = start; y < end; ++y) {
        // The cast rounds down: from 4 rows to 2 the ratio is 2, so rows 0 and 2 are taken. The
        // min keeps a product that rounds up from passing the last row.
        const int row = std::min(static_cast<int>(s.RatioY * static_cast<float>(y)), s.Height - 1);
        for (int x = 0; x < s.NewWidth; ++x) {
            const int column = std::min(static_cast<int>(s.RatioX * static_cast<float>(x)), s.Width - 1);
            s.Target(x, y) = s.Source(column, row);
        }
    }
}

void BilinearScale(Scaling& s, int start, int end) {
    for (int y = start; y < end; ++y) {
        const float sourceY = static_cast<float>(y) * s.RatioY;
        const int floorY = static_cast<int>(std::floor(sourceY));
        // In a source of one row RatioY is 0, so floorY stays 0 and the min makes the row blend
        // with itself.
        const int nextY = std::min(floorY + 1, s.Height - 1);
        for (int x = 0; x < s.NewWidth; ++x) {
            const float sourceX = static_cast<float>(x) * s.RatioX;
            const int left = static_cast<int>(std::floor(sourceX)), right = std::min(left + 1, s.Width - 1);
            const float part = sourceX - static_cast<float>(left);
            const Color top = ColorLerpUnclamped(s.Source(left, floorY), s.Source(right, floorY), part);
            const Color bottom = ColorLerpUnclamped(s.Source(left, nextY), s.Source(right, nextY), part);
            s.Target(x, y) = ColorLerpUnclamped(top, bottom, sourceY - static_cast<float>(floorY));
        }
    }
}

void ThreadedScale(engine::Texture& texture, int newWidth, int newHeight, bool bilinear) {
    Scaling scaling{texture.GetPixels(), {}, texture.Width(), texture.Height(), newWidth, 1, 1};
    // Returning here leaves the texture as it was, and ensures that the clamp below gets an upper
    // bound of at least 1.
    if (newWidth <= 0 || newHeight <= 0 || scaling.From.empty()) return;
    scaling.To.resize(static_cast<size_t>(newWidth) * static_cast<size_t>(newHeight));
    const int less = bilinear ? 1 : 0;
    // Bilinear spreads the target over Width - 1, to leave a right neighbour: from 4 to 6 wide the
    // ratio is 0.5, and the last column reads at 2.5, between pixels 2 and 3.
    scaling.RatioX = static_cast<float>(scaling.Width - less) / static_cast<float>(newWidth);
    scaling.RatioY = static_cast<float>(scaling.Height - less) / static_cast<float>(newHeight);
    const auto scale = bilinear ? BilinearScale : PointScale;

    // hardware_concurrency may return 0, which becomes 1. No more slices than rows means that each
    // slice has at least one row.
    const int slices = std::clamp(static_cast<int>(std::thread::hardware_concurrency()), 1, newHeight);
    const int rows = newHeight / slices;
    std::vector<std::thread> workers;
    workers.reserve(static_cast<size_t>(slices));
    for (int i = 0; i < slices - 1; ++i)
        workers.emplace_back(scale, std::ref(scaling), i * rows, (i + 1) * rows);
    // The calling thread does the last slice and the rows left over by the division: 10 rows in 4
    // slices are split 2, 2, 2 and 4.
    scale(scaling, (slices - 1) * rows, newHeight);
    // To is complete only after the joins, and destroying a thread that was not joined would end
    // the program.
    for (std::thread& worker : workers) worker.join();

    texture.Resize(newWidth, newHeight);
    texture.SetPixels(scaling.To);
}

}  // namespace

void TextureScale::Point(engine::Texture& texture, int newWidth, int newHeight) {
    ThreadedScale(texture, newWidth, newHeight, false);
}
void TextureScale::Bilinear(engine::Texture& texture, int newWidth, int newHeight) {
    ThreadedScale(texture, newWidth, newHeight, true);
}
