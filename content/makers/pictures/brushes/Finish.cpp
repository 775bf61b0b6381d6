/*
 * Gives a painted picture its final look. FinishPicture changes stage.Paint in place and in a
 * fixed order: brush strokes, then glow, then darkened corners, canvas grain and the tone curve.
 * Light may go above 1 until that last step, which brings it down to at most 1, so the curve has
 * to stay at the end. PaintBlur works apart from this chain and softens whatever has been painted
 * when it is called.
 */
#include "common/Noise.h"
#include "common/Plane.h"
#include "pictures/Brushes.h"
#include "pictures/Stage.h"
#include "pictures/Words.h"

#include <algorithm>
#include <cmath>

using art::Canvas;
using art::Light;

namespace {

// Each pixel takes the mean of the calmest patch beside it: edges stay, areas turn into strokes.
void Stroke(Canvas& canvas, int radius, float amount) {
    const int width = canvas.Width, height = canvas.Height;
    // Running sums, which give the mean of any rectangle. They hold the square root of light, so that bright
    // spots do not dominate.
    std::vector<glm::dvec4> sums(size_t(width + 1) * size_t(height + 1), glm::dvec4(0));
    // The table has one more row and column than the canvas. Row 0 and column 0 stay zero, so
    // rectangles at the top or left border need no special case.
    const auto sum = [&](int x, int y) -> glm::dvec4& {
        return sums[size_t(y) * size_t(width + 1) + size_t(x)];
    };
    for (int y = 0; y < height; ++y) {
        glm::dvec4 row(0);
        for (int x = 0; x < width; ++x) {
            const glm::dvec3 root = glm::sqrt(glm::max(Light(canvas.At(x, y)), 0.0f));
            // The fourth value sums the squared length of the root, which the variance below is
            // made from.
            row += glm::dvec4(root, glm::dot(root, root));
            sum(x + 1, y + 1) = sum(x + 1, y) + row;
        }
    }
    // The table must be complete before this loop, because the loop overwrites the pixels it was
    // summed from.
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            glm::dvec3 mean(0);
            double weights = 0;
            // Four squares share this pixel as a corner. With radius 3 and x = 10, the left ones
            // span columns 7 to 10 and the right ones 10 to 13. Clipped at the border they still
            // hold the pixel itself, so the area is never zero.
            for (const auto& [dx, dy] : {std::pair{-1, -1}, {0, -1}, {-1, 0}, {0, 0}}) {
                const int left = std::max(0, x + dx * radius),
                          right = std::min(width, x + (dx + 1) * radius + 1);
                const int top = std::max(0, y + dy * radius),
                          bottom = std::min(height, y + (dy + 1) * radius + 1);
                const glm::dvec4 all =
                    (sum(right, bottom) - sum(left, bottom) - sum(right, top) + sum(left, top)) /
                    double((right - left) * (bottom - top));
                const glm::dvec3 patch(all);
                // Variance as the mean of squares minus the square of the mean; rounding can push
                // it slightly below zero.
                const double unrest = std::max(0.0, all.w - glm::dot(patch, patch));
                // A flat patch weighs 1e7, one with unrest 0.01 only about 0.1, so the calmest
                // patch wins almost alone. Equally calm patches are averaged. The 1e-7 prevents a
                // division by zero.
                const double weight = 1 / (1e-7 + unrest * unrest * unrest * unrest * 1e9 + unrest * 1e-4);
                mean += patch * weight;
                weights += weight;
            }
            const Light root = mean / weights;
            glm::vec4& pixel = canvas.At(x, y);
            // Small bright spots, such as sparks and stars, stay sharp.
            const float spark = glm::dot(Light(pixel) - root * root, Light(0.33f));
            // A pixel up to 0.02 brighter than its patch takes the full amount; from 0.12 on it
            // keeps its own light.
            const float share = amount * (1 - glm::smoothstep(0.02f, 0.12f, spark));
            pixel = glm::vec4(art::Mix(Light(pixel), root * root, share), pixel.w);
        }
}

void Bloom(Canvas& canvas, float scale) {
    for (int channel = 0; channel < 3; ++channel) {
        art::Plane bright(canvas.Width, canvas.Height);
        // Only the part above 0.6 glows: a value of 1 gives 0.4, and very strong light counts as 2
        // at most.
        for (size_t i = 0; i < bright.Values.size(); ++i)
            bright.Values[i] = std::clamp(canvas.Pixels[i][channel] - 0.6f, 0.0f, 2.0f);
        const art::Plane near = art::Blurred(bright, 5 * scale), far = art::Blurred(bright, 24 * scale);
        for (size_t i = 0; i < bright.Values.size(); ++i)
            canvas.Pixels[i][channel] += near.Values[i] * 0.25f + far.Values[i] * 0.35f;
    }
}

// Leaves light up to 0.55 as it is; stronger light approaches 1 ever more slowly.
float Soften(float light) {
    // The curve is continuous at the shoulder. Light of 1 becomes 0.55 + 0.45 * tanh(0.8), about
    // 0.85.
    constexpr float shoulder = 0.55f;
    return light < shoulder
               ? light
               : shoulder + (1 - shoulder) * std::tanh((light - shoulder) / (1 - shoulder) * 0.8f);
}

}  // namespace

void PaintBlur(Stage& stage, const Words& words) {
    const float radius = words.Number("radius", 2) * stage.Scale();
    for (int channel = 0; channel < 3; ++channel) {
        art::Plane plane(stage.Paint.Width, stage.Paint.Height);
        for (size_t i = 0; i < plane.Values.size(); ++i) plane.Values[i] = stage.Paint.Pixels[i][channel];
        const art::Plane soft = art::Blurred(plane, radius);
        for (size_t i = 0; i < plane.Values.size(); ++i) stage.Paint.Pixels[i][channel] = soft.Values[i];
    }
}

void FinishPicture(Stage& stage) {
    Canvas& canvas = stage.Paint;
    // The cast rounds down, so small scales would lose the effect without the minimum: scale 0.5
    // gives 1, raised to 2.
    Stroke(canvas, std::max(2, int(3 * stage.Scale())), 0.75f);
    Bloom(canvas, stage.Scale());
    for (int y = 0; y < canvas.Height; ++y)
        for (int x = 0; x < canvas.Width; ++x) {
            // The distance is 0 in the centre, 1 in the middle of a side and about 1.41 in a
            // corner, where some 42 percent of the light is left.
            const glm::vec2 from = (stage.Place(x, y) - 256.0f) / 256.0f;
            const float corner = glm::smoothstep(0.75f, 1.5f, glm::length(from));
            // Canvas threads and pigment, the same on every picture.
            const float grain = art::Rough(stage.Place(x, y) * glm::vec2(0.35f, 0.5f), 7, 3) - 0.5f;
            glm::vec4& pixel = canvas.At(x, y);
            for (int i = 0; i < 3; ++i)
                pixel[i] = Soften(std::max(0.0f, pixel[i] * (1 - 0.6f * corner) * (1 + grain * 0.16f)));
        }
}
