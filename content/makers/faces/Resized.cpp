/*
 * Scales a picture by averaging the old pixels under each new one, weighted by shared area and by
 * w.
 */
#include "faces/Resized.h"

#include <algorithm>

art::Canvas Resized(const art::Canvas& from, int width, int height) {
    art::Canvas result(width, height);
    const float wide = float(from.Width) / float(width), high = float(from.Height) / float(height);
    // The length that an old pixel shares with a span: going from 3 pixels to 2, the first new one
    // spans 0 to 1.5 and takes 1 of pixel 0 and 0.5 of pixel 1.
    const auto shared = [](float first, float last, int pixel) {
        return std::max(std::min(last, float(pixel + 1)) - std::max(first, float(pixel)), 0.0f);
    };
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const float left = float(x) * wide, top = float(y) * high;
            glm::vec4 sum(0);
            for (int v = int(top); v < std::min(int(top + high) + 1, from.Height); ++v)
                for (int u = int(left); u < std::min(int(left + wide) + 1, from.Width); ++u) {
                    const glm::vec4 pixel = from.At(u, v);
                    sum += glm::vec4(art::Light(pixel) * pixel.w, pixel.w) *
                           (shared(left, left + wide, u) * shared(top, top + high, v));
                }
            if (sum.w > 0) result.At(x, y) = glm::vec4(art::Light(sum) / sum.w, sum.w / (wide * high));
        }
    return result;
}
