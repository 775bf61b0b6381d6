#pragma once

#include <filesystem>
#include <glm/glm.hpp>
#include <string>
#include <vector>

namespace art {

// An amount of red, green and blue light: 0.5 is half as much as 1, and not the display value 0.5.
using Light = glm::vec3;

// Convert between light and the display value that shows it, both from 0 to 1.
float ToDisplay(float light);
float ToLight(float display);
// From "#RRGGBB"; anything else throws.
Light ParseColour(const std::string& text);
// Mixes two colours: a share of 0.5 looks halfway between them.
Light Mix(Light from, Light to, float share);
inline Light Mix(Light from, Light middle, Light to, float share) {
    return share < 0.5f ? Mix(from, middle, share * 2) : Mix(middle, to, share * 2 - 1);
}

// A picture, rows from the top. Each pixel has light and, as its fourth value, cover from 0 to 1. The light
// is not multiplied by the cover.
class Canvas {
  public:
    Canvas() = default;
    Canvas(int width, int height, glm::vec4 fill = glm::vec4(0))
        : Width(width), Height(height), Pixels(size_t(width) * size_t(height), fill) {}

    glm::vec4& At(int x, int y) { return Pixels[size_t(y) * size_t(Width) + size_t(x)]; }
    glm::vec4 At(int x, int y) const { return Pixels[size_t(y) * size_t(Width) + size_t(x)]; }

    // Paints `light` over the pixel.
    void Over(int x, int y, Light light, float cover);
    void Put(const Canvas& other, int x, int y);
    // The picture in this smaller size: each pixel is the mean of a block.
    Canvas Shrunk(int width, int height) const;

    int Width = 0;
    int Height = 0;
    std::vector<glm::vec4> Pixels{};
};

// The bytes of a PNG file; opaque pictures go without a cover channel.
std::string EncodePng(const Canvas& canvas);
Canvas ReadPng(const std::filesystem::path& file);

// Writes the file unless it holds these bytes already: a newer file would make the build repeat later steps.
void WriteIfChanged(const std::filesystem::path& file, const std::string& bytes);
std::string ReadWhole(const std::filesystem::path& file);

}  // namespace art
