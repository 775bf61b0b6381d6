#pragma once
#include "engine/core/Color.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// A picture in memory: red, green, blue and alpha, a byte each; rows from the bottom.
class Bitmap {
  public:
    Bitmap() = default;
    Bitmap(int width, int height, Color fill = {0, 0, 0, 0});
    // Reads a PNG or JPEG. None if a side is longer than 4,096 pixels, or if any pixels are damaged.
    static std::optional<Bitmap> Decode(std::string_view bytes);
    std::string EncodePng() const;
    // Shown for a missing picture: magenta and black squares.
    static Bitmap Placeholder();

    int Width() const { return _width; }
    int Height() const { return _height; }
    bool IsEmpty() const { return _bytes.empty(); }
    Color At(int x, int y) const;  // outside of the picture: the nearest pixel
    void Set(int x, int y, Color color);
    const uint8_t* Row(int y) const { return _bytes.data() + static_cast<size_t>(y) * _width * 4; }
    uint8_t* Row(int y) { return _bytes.data() + static_cast<size_t>(y) * _width * 4; }

    Bitmap Part(int x, int y, int width, int height) const;
    Bitmap Scaled(int width, int height) const;  // smoothed, whether larger or smaller
    friend bool operator==(const Bitmap&, const Bitmap&) = default;

  private:
    int _width = 0, _height = 0;
    std::vector<uint8_t> _bytes{};
};

// One colour as four bytes, the way vertices hold it.
uint32_t Pack(Color color);
Color Unpack(uint32_t packed);

}  // namespace engine
