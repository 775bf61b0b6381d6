/*
 * Does the picture work of the content makers: colours, painting, shrinking, and reading and
 * writing files. Pixels hold linear light, so values pass through ToLight on the way in and
 * ToDisplay on the way out, and the mixing in between is done on light. Cover is kept apart from
 * the light and never goes through that curve.
 */
#include "common/Canvas.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <iterator>
#include <stdexcept>

#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_WRITE_IMPLEMENTATION
#include <stb/stb_image.h>
#include <stb/stb_image_write.h>

namespace art {

namespace {

// Clamps first, so light above 1 becomes 255 and does not wrap round. The value is rounded to the
// nearest: 0.5 gives 128.
uint8_t ToByte(float display) { return uint8_t(std::lround(std::clamp(display, 0.0f, 1.0f) * 255)); }

}  // namespace

float ToLight(float display) {
    return display <= 0.04045f ? display / 12.92f : std::pow((display + 0.055f) / 1.055f, 2.4f);
}

float ToDisplay(float light) {
    return light <= 0.0031308f ? light * 12.92f : 1.055f * std::pow(light, 1 / 2.4f) - 0.055f;
}

Light ParseColour(const std::string& text) {
    if (text.size() != 7 || text[0] != '#') throw std::runtime_error("no colour: \"" + text + "\"");
    size_t read = 0;
    // stoul stops at the first character that is no hex digit, so "#12345G" reads five and is
    // refused below. In "#FF8000" the shift by 8 takes out 128, which becomes a light of about
    // 0.216.
    const unsigned long value = std::stoul(text.substr(1), &read, 16);
    if (read != 6) throw std::runtime_error("no colour: \"" + text + "\"");
    const auto part = [&](int shift) { return ToLight(float(value >> shift & 255) / 255); };
    return {part(16), part(8), part(0)};
}

// Mixes the square roots, which lie close to what the eye sees, and squares the result. Halfway
// between black and white is a light of 0.25, shown as about 0.54; a plain mean of 0.5 would show
// as 0.74. Negative light is raised to 0 first, since it has no root.
Light Mix(Light from, Light to, float share) {
    const Light root = glm::mix(glm::sqrt(glm::max(from, 0.0f)), glm::sqrt(glm::max(to, 0.0f)),
                                glm::clamp(share, 0.0f, 1.0f));
    return root * root;
}

// The new light counts by its part of the joint cover. A cover of 0.5 over a pixel of 0.5 gives
// 0.75, with two thirds of the new light. The position must lie inside the picture, as At checks
// nothing.
void Canvas::Over(int x, int y, Light light, float cover) {
    glm::vec4& pixel = At(x, y);
    const float sum = cover + pixel.w * (1 - cover);
    // With no cover on either side the division below would be 0 / 0.
    if (sum <= 0) return;
    pixel = glm::vec4(glm::mix(Light(pixel), light, cover / sum), sum);
}

void Canvas::Put(const Canvas& other, int left, int top) {
    // The loop bounds cut off what lies outside this canvas: with a left of -3 the first three
    // columns of the other picture are skipped.
    for (int y = std::max(0, -top); y < std::min(other.Height, Height - top); ++y)
        for (int x = std::max(0, -left); x < std::min(other.Width, Width - left); ++x) {
            const glm::vec4 pixel = other.At(x, y);
            Over(left + x, top + y, Light(pixel), pixel.w);
        }
}

Canvas Canvas::Shrunk(int width, int height) const {
    Canvas result(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            // The right edge of one block is the left edge of the next, so no pixel is lost or
            // counted twice. From 10 columns to 4 the blocks are 0-2, 2-5, 5-7 and 7-10, with the
            // end left out. The max keeps a block at least one pixel wide.
            const int left = x * Width / width, right = std::max(left + 1, (x + 1) * Width / width);
            const int top = y * Height / height, bottom = std::max(top + 1, (y + 1) * Height / height);
            glm::vec4 sum(0);
            for (int v = top; v < bottom; ++v)
                for (int u = left; u < right; ++u) {
                    const glm::vec4 pixel = At(u, v);
                    // Light is weighted by cover, so clear pixels do not darken an edge: a white
                    // pixel with full cover beside a clear black one gives white with a cover of
                    // 0.5.
                    sum += glm::vec4(Light(pixel) * pixel.w, pixel.w);
                }
            const float cover = sum.w / float((right - left) * (bottom - top));
            if (sum.w > 0) result.At(x, y) = glm::vec4(Light(sum) / sum.w, cover);
        }
    return result;
}

std::string EncodePng(const Canvas& canvas) {
    const bool opaque =
        std::all_of(canvas.Pixels.begin(), canvas.Pixels.end(), [](glm::vec4 p) { return p.w >= 0.999f; });
    const int channels = opaque ? 3 : 4;
    std::string bytes;
    bytes.reserve(canvas.Pixels.size() * size_t(channels));
    for (const glm::vec4& pixel : canvas.Pixels) {
        for (int i = 0; i < 3; ++i) bytes.push_back(char(ToByte(ToDisplay(pixel[i]))));
        if (!opaque) bytes.push_back(char(ToByte(pixel.w)));
    }
    std::string result;
    const auto append = [](void* to, void* data, int size) {
        static_cast<std::string*>(to)->append(static_cast<const char*>(data), size_t(size));
    };
    stbi_write_png_to_func(append, &result, canvas.Width, canvas.Height, channels, bytes.data(),
                           canvas.Width * channels);
    return result;
}

Canvas ReadPng(const std::filesystem::path& file) {
    int width = 0, height = 0, channels = 0;
    // The 4 asks for four channels whatever the file holds, so the loop below can rely on four
    // bytes for each pixel. A file without cover reads as fully covered.
    stbi_uc* bytes = stbi_load(file.c_str(), &width, &height, &channels, 4);
    if (!bytes) throw std::runtime_error("no picture: " + file.string());
    Canvas result(width, height);
    for (size_t i = 0; i < result.Pixels.size(); ++i)
        for (int c = 0; c < 4; ++c) {
            const float value = float(bytes[i * 4 + size_t(c)]) / 255;
            result.Pixels[i][c] = c < 3 ? ToLight(value) : value;
        }
    stbi_image_free(bytes);
    return result;
}

std::string ReadWhole(const std::filesystem::path& file) {
    std::ifstream in(file, std::ios::binary);
    if (!in) throw std::runtime_error("cannot read " + file.string());
    return {std::istreambuf_iterator<char>(in), {}};
}

void WriteIfChanged(const std::filesystem::path& file, const std::string& bytes) {
    if (std::filesystem::exists(file) && ReadWhole(file) == bytes) return;
    std::filesystem::create_directories(file.parent_path());
    // Written under another name first: a build that is stopped halfway leaves no partial file.
    const std::filesystem::path part = file.string() + ".part";
    std::ofstream out(part, std::ios::binary);
    out.write(bytes.data(), std::streamsize(bytes.size()));
    // Closed before the check, because an error may show only when the last buffered bytes are
    // written. The rename is then reached only with a complete file.
    out.close();
    if (!out) throw std::runtime_error("cannot write " + file.string());
    std::filesystem::rename(part, file);
}

}  // namespace art
