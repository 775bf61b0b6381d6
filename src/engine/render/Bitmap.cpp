/*
 * Stores pictures as rows of four-byte pixels, and fills, cuts and scales them. Colours are floats
 * from 0 to 1 outside and bytes inside, with Pack and Unpack converting between them. At takes the
 * nearest pixel for a place outside the picture, while Set ignores such a place; Row checks
 * nothing, so its callers here clip first.
 */
#include "engine/render/Bitmap.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace engine {
namespace {

constexpr int LargestSide = 16384;

// Rounds to the nearest step, so 0.5 becomes 128. Values outside 0 to 1 are clamped first, as they
// would not fit a byte.
uint8_t ToByte(float part) { return static_cast<uint8_t>(std::lround(std::clamp(part, 0.f, 1.f) * 255)); }

}  // namespace

// Red is in the lowest byte: {1, 0, 0.8, 1} gives 0xFFCC00FF. On a little-endian machine the bytes
// then lie in memory as red, green, blue, alpha, the order that At reads.
uint32_t Pack(Color color) {
    return static_cast<uint32_t>(ToByte(color.R)) | static_cast<uint32_t>(ToByte(color.G)) << 8 |
           static_cast<uint32_t>(ToByte(color.B)) << 16 | static_cast<uint32_t>(ToByte(color.A)) << 24;
}

// A negative side counts as 0, and one side of 0 makes the picture empty.
Bitmap::Bitmap(int width, int height, Color fill)
    : _width(std::clamp(width, 0, LargestSide)), _height(std::clamp(height, 0, LargestSide)) {
    _bytes.resize(static_cast<size_t>(_width) * _height * 4);
    const uint32_t packed = Pack(fill);
    // resize() has already zeroed the bytes, so a transparent black fill needs no loop.
    if (packed != 0)
        for (size_t i = 0; i < _bytes.size(); i += 4) std::memcpy(&_bytes[i], &packed, 4);
}

Bitmap Bitmap::Placeholder() {
    constexpr int side = 64, square = 16;
    Bitmap picture(side, side);
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x)
            picture.Set(
                x, y, (x / square + y / square) % 2 != 0 ? Color{1, 0, 0.8f, 1} : Color{0.1f, 0.1f, 0.1f, 1});
    return picture;
}

Color Bitmap::At(int x, int y) const {
    // Without pixels there is no nearest one, and clamp would get an upper limit below its lower
    // one.
    if (IsEmpty()) return {0, 0, 0, 0};
    const uint8_t* pixel =
        Row(std::clamp(y, 0, _height - 1)) + static_cast<size_t>(std::clamp(x, 0, _width - 1)) * 4;
    return {pixel[0] / 255.f, pixel[1] / 255.f, pixel[2] / 255.f, pixel[3] / 255.f};
}

void Bitmap::Set(int x, int y, Color color) {
    if (x < 0 || y < 0 || x >= _width || y >= _height) return;
    const uint32_t packed = Pack(color);
    std::memcpy(Row(y) + static_cast<size_t>(x) * 4, &packed, 4);
}

// What lies outside this picture stays transparent. With x = -2 and width 5, columns 0 to 2 are
// copied to columns 2 to 4 of the part.
Bitmap Bitmap::Part(int x, int y, int width, int height) const {
    Bitmap part(width, height);
    const int left = std::max(x, 0), right = std::min(x + width, _width);
    if (left >= right) return part;
    for (int row = std::max(y, 0); row < std::min(y + height, _height); ++row)
        std::memcpy(part.Row(row - y) + static_cast<size_t>(left - x) * 4,
                    Row(row) + static_cast<size_t>(left) * 4, static_cast<size_t>(right - left) * 4);
    return part;
}

Bitmap Bitmap::Scaled(int width, int height) const {
    Bitmap scaled(width, height);
    if (IsEmpty() || scaled.IsEmpty()) return scaled;
    // In a smaller picture, a new pixel is the mean of the old pixels that it covers; in a larger one, of the
    // nearest old pixels. Transparent pixels add no colour.
    const float stepX = static_cast<float>(_width) / static_cast<float>(width);
    const float stepY = static_cast<float>(_height) / static_cast<float>(height);
    // Handles one axis: calls `add` with each old pixel and its weight, where the weights add up
    // to 1. At double size, new pixel 1 has its centre at 0.25, so it takes 0.75 of old pixel 0
    // and 0.25 of pixel 1.
    const auto sum = [&](float from, float step, int limit, auto&& add) {
        if (step <= 1) {
            const float center = from + step / 2 - 0.5f;
            const float low = std::floor(center);
            add(std::clamp(static_cast<int>(low), 0, limit - 1), 1 - (center - low));
            add(std::clamp(static_cast<int>(low) + 1, 0, limit - 1), center - low);
            return;
        }
        // From 3 pixels to 2, the step is 1.5: new pixel 1 covers half of old pixel 1 and all of
        // pixel 2, with weights 1/3 and 2/3.
        for (int i = static_cast<int>(from); i < limit && static_cast<float>(i) < from + step; ++i) {
            const float covered = std::min(from + step, i + 1.f) - std::max(from, static_cast<float>(i));
            add(i, covered / step);
        }
    };
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            Color total{0, 0, 0, 0};
            sum(y * stepY, stepY, _height, [&](int fromY, float weightY) {
                sum(x * stepX, stepX, _width, [&](int fromX, float weightX) {
                    const Color c = At(fromX, fromY);
                    const float weight = weightX * weightY;
                    total.R += c.R * c.A * weight;
                    total.G += c.G * c.A * weight;
                    total.B += c.B * c.A * weight;
                    total.A += c.A * weight;
                });
            });
            // The sums are weighted by alpha, so this division restores the plain colour. Half
            // opaque red and half transparent gives red 0.5 and alpha 0.5, hence full red at half
            // alpha.
            if (total.A > 0) total = {total.R / total.A, total.G / total.A, total.B / total.A, total.A};
            scaled.Set(x, y, total);
        }
    return scaled;
}

// Undoes Pack exactly: packing the result gives the same four bytes again.
Color Unpack(uint32_t packed) {
    const auto part = [packed](int shift) { return static_cast<float>(packed >> shift & 255u) / 255.f; };
    return {part(0), part(8), part(16), part(24)};
}

}  // namespace engine
