/*
 * Turns a canvas into a PNG with a palette. The pixels become display colours from 0 to 255,
 * Collect merges them into weighted drops, Choose derives the palette from those drops, and
 * Scatter replaces each pixel by the index of a palette colour. EncodePainting then hands palette
 * and indices to libpng. The palette is settled before any error is spread, so it depends on the
 * unaltered pixels alone.
 */
#include "common/Painting.h"

#include <png.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <numeric>
#include <stdexcept>

namespace art {

namespace {

using glm::vec3;

// Scatter stores palette indices as uint8_t, so more colours than this would wrap around.
constexpr size_t Colours = 256;

// Pixels of nearly the same colour, counted as one.
struct Drop {
    // While pixels or drops are being added this is a weighted sum; it becomes a mean only after
    // the division by Weight.
    vec3 Mean{0};
    float Weight = 0;
};

// The squared difference of two colours, weighted as the eye sees red, green and blue.
float Difference(vec3 a, vec3 b) {
    const vec3 way = a - b;
    return glm::dot(way * way, vec3(0.30f, 0.59f, 0.22f));
}

std::vector<Drop> Collect(const std::vector<vec3>& pixels) {
    constexpr int steps = 64;
    std::vector<Drop> all(size_t(steps) * steps * steps);
    for (const vec3& pixel : pixels) {
        // Each cell spans 256 / 64 = 4 levels. The largest value, 255, gives 63.75 and so the last
        // cell, 63; values outside 0 to 255 would leave the table, so the caller has to clamp them
        // first.
        const glm::ivec3 at(pixel / (256.0f / steps));
        Drop& drop = all[size_t((at.x * steps + at.y) * steps + at.z)];
        drop.Mean += pixel;
        ++drop.Weight;
    }
    // Empty cells must go before the division below, which would turn them into NaN.
    std::erase_if(all, [](const Drop& drop) { return drop.Weight == 0; });
    for (Drop& drop : all) drop.Mean /= drop.Weight;
    return all;
}

// The drops from First up to, but not including, Last. Mean and Spread are computed once, so a box
// has to be built anew when its range has been divided.
struct Box {
    Box(size_t first, size_t last, const std::vector<Drop>& drops) : First(first), Last(last) {
        vec3 squares(0);
        float weight = 0;
        for (size_t i = first; i < last; ++i) {
            Mean += drops[i].Mean * drops[i].Weight;
            squares += drops[i].Mean * drops[i].Mean * drops[i].Weight;
            weight += drops[i].Weight;
        }
        Mean /= weight;
        // The squares minus the squared mean times the weight are the summed squared deviations:
        // for 10 and 20 with weight 1 each, 500 - 225 * 2 = 50. Rounding can push this just below
        // 0, hence the max.
        Spread = glm::max(squares - Mean * Mean * weight, 0.0f) * vec3(0.30f, 0.59f, 0.22f);
    }
    int Axis() const { return Spread.x > std::max(Spread.y, Spread.z) ? 0 : Spread.y > Spread.z ? 1 : 2; }
    // The box with the largest value is cut next; 0 for a box of one colour, which can't be cut.
    float Urge() const { return Last - First > 1 ? Spread[Axis()] : 0; }

    size_t First, Last;
    vec3 Mean{0};
    vec3 Spread{0};
};

size_t Nearest(const std::vector<vec3>& palette, vec3 colour) {
    size_t best = 0;
    float least = 1e12f;
    for (size_t i = 0; i < palette.size(); ++i) {
        const float difference = Difference(palette[i], colour);
        if (difference < least) least = difference, best = i;
    }
    return best;
}

// Picks up to 256 colours: cuts the box of colours with the widest spread in two, again and again, then moves
// each picked colour to the mean of those nearest to it.
std::vector<vec3> Choose(std::vector<Drop> drops) {
    std::vector<Box> boxes{{0, drops.size(), drops}};
    while (boxes.size() < Colours) {
        const auto widest = std::ranges::max_element(boxes, {}, [](const Box& box) { return box.Urge(); });
        if (widest->Urge() <= 0) break;
        // A copy, because the original is overwritten below and emplace_back may move all boxes in
        // memory.
        const Box box = *widest;
        const int axis = box.Axis();
        const auto middle =
            std::partition(drops.begin() + long(box.First), drops.begin() + long(box.Last),
                           [&](const Drop& drop) { return drop.Mean[axis] < box.Mean[axis]; });
        // Leaves at least one drop on each side even if rounding of the mean puts all on one; an
        // empty box would divide by a weight of 0. Urge is above 0 only with two drops or more, so
        // the limits can't cross.
        const size_t cut = std::clamp(size_t(middle - drops.begin()), box.First + 1, box.Last - 1);
        *widest = Box(box.First, cut, drops);
        boxes.emplace_back(cut, box.Last, drops);
    }
    std::vector<vec3> palette;
    for (const Box& box : boxes) palette.push_back(box.Mean);
    for (int round = 0; round < 5; ++round) {
        std::vector<Drop> taken(palette.size());
        for (const Drop& drop : drops) {
            Drop& to = taken[Nearest(palette, drop.Mean)];
            to.Mean += drop.Mean * drop.Weight;
            to.Weight += drop.Weight;
        }
        // A colour that attracted no drop stays as it was.
        for (size_t i = 0; i < palette.size(); ++i)
            if (taken[i].Weight > 0) palette[i] = taken[i].Mean / taken[i].Weight;
    }
    // Whole numbers survive the later cast to uint8_t, and Scatter measures its errors against the
    // colours that are really stored.
    for (vec3& colour : palette) colour = glm::round(colour);
    return palette;
}

// Spreads the rounding error of each pixel over those beside and below it, row by row from alternating sides.
std::vector<uint8_t> Scatter(std::vector<vec3> pixels, int width, const std::vector<vec3>& palette) {
    const int height = int(pixels.size()) / width;
    std::vector<uint8_t> result(pixels.size());
    for (int y = 0; y < height; ++y) {
        const int way = y % 2 ? -1 : 1;
        const auto give = [&](int x, int row, vec3 rest) {
            if (x >= 0 && x < width && row < height) pixels[size_t(row * width + x)] += rest;
        };
        for (int i = 0; i < width; ++i) {
            const int x = way > 0 ? i : width - 1 - i;
            const size_t at = size_t(y * width + x);
            const size_t colour = Nearest(palette, pixels[at]);
            result[at] = uint8_t(colour);
            // The shares 7, 3, 5 and 1 add up to 16, so 85% of the error is passed on: of an error
            // of 16, the neighbours get 5.95, 2.55, 4.25 and 0.85. All of them are visited later
            // than this pixel.
            const vec3 rest = (pixels[at] - palette[colour]) * (0.85f / 16);
            give(x + way, y, rest * 7.0f);
            give(x - way, y + 1, rest * 3.0f);
            give(x, y + 1, rest * 5.0f);
            give(x + way, y + 1, rest);
        }
    }
    return result;
}

}  // namespace

std::string EncodePainting(const Canvas& canvas) {
    std::vector<vec3> pixels(canvas.Pixels.size());
    for (size_t i = 0; i < pixels.size(); ++i)
        for (int c = 0; c < 3; ++c)
            pixels[i][c] = std::clamp(ToDisplay(canvas.Pixels[i][c]), 0.0f, 1.0f) * 255;
    const std::vector<vec3> palette = Choose(Collect(pixels));
    const std::vector<uint8_t> indices = Scatter(std::move(pixels), canvas.Width, palette);
    std::vector<uint8_t> colours;
    for (const vec3& colour : palette)
        for (int c = 0; c < 3; ++c) colours.push_back(uint8_t(colour[c]));

    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = png_uint_32(canvas.Width);
    image.height = png_uint_32(canvas.Height);
    image.format = PNG_FORMAT_RGB_COLORMAP;
    image.colormap_entries = png_uint_32(palette.size());
    // An upper bound for the buffer; the call below sets size to the bytes used, and resize cuts
    // off the rest.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::string result(size, '\0');
    if (!png_image_write_to_memory(&image, result.data(), &size, 0, indices.data(), 0, colours.data()))
        throw std::runtime_error(std::string("no PNG: ") + image.message);
    result.resize(size);
    return result;
}

}  // namespace art
