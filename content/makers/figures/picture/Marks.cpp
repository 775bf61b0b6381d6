/*
 * Paints two square marks pixel by pixel; the colour is constant and the shape lies in the alpha
 * alone.
 */
#include "figures/picture/Marks.h"

#include <cmath>

art::Canvas Shadow() {
    constexpr int size = 128;
    art::Canvas canvas(size, size);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            // Pixel centres are mapped to -1 to 1, so the shadow reaches zero at the picture's
            // sides.
            float away = glm::length((glm::vec2(x, y) + 0.5f) / float(size) * 2.0f - 1.0f);
            canvas.At(x, y) = {0, 0, 0, 0.55f * std::pow(glm::clamp(1 - away, 0.0f, 1.0f), 1.4f)};
        }
    return canvas;
}

art::Canvas Zone() {
    constexpr int size = 256;
    art::Canvas canvas(size, size);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            glm::vec2 at = glm::abs((glm::vec2(x, y) + 0.5f) / float(size) * 2.0f - 1.0f);
            // Rounded corners, a clear line, and a glow that fades inwards.
            glm::vec2 corner = glm::max(at - 0.80f, glm::vec2(0));
            // Depth inside the border. The corner's arc ends at 0.80 + 0.17 = 0.97, just where the
            // straight sides run, so the line goes round without a break.
            float edge = 0.17f - glm::length(corner);
            if (at.x < 0.80f || at.y < 0.80f) edge = 0.97f - std::max(at.x, at.y);
            float line = glm::smoothstep(0.0f, 0.012f, edge) * glm::smoothstep(0.05f, 0.035f, edge);
            float glow = edge > 0 ? 0.16f + 0.40f * std::exp(-edge * 7) : 0;
            canvas.At(x, y) = {1, 1, 1, std::max(line * 0.95f, glow)};
        }
    return canvas;
}
