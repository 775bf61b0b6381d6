#include "Picture.h"

#include <cstdint>
#include <fstream>
#include <stdexcept>

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#pragma GCC diagnostic ignored "-Wmissing-field-initializers"
#define STB_IMAGE_WRITE_STATIC
#define STB_IMAGE_WRITE_IMPLEMENTATION
#include <stb/stb_easy_font.h>
#include <stb/stb_image_write.h>
#pragma GCC diagnostic pop

Picture::Picture(int width, int height, Colour fill)
    : _width(width), _height(height), _pixels(size_t(width) * size_t(height), fill) {}

void Picture::Put(const Picture& other, int x, int y) {
    for (int row = 0; row < other._height; row++)
        for (int column = 0; column < other._width; column++)
            if (x + column >= 0 && x + column < _width && y + row >= 0 && y + row < _height)
                At(x + column, y + row) = other.At(column, row);
}

void Picture::Label(const std::string& text, int x, int y, Colour tint, int scale) {
    struct Corner {
        float X, Y, Z;
        unsigned char Rgba[4];
    };
    std::vector<Corner> corners(text.size() * 80 + 4);
    std::string copy = text;
    int quads = stb_easy_font_print(0, 0, copy.data(), nullptr, corners.data(), int(corners.size() * sizeof(Corner)));
    for (int q = 0; q < quads; q++) {
        const Corner &a = corners[size_t(q) * 4], &b = corners[size_t(q) * 4 + 2];
        for (int py = int(a.Y) * scale; py < int(b.Y) * scale; py++)
            for (int px = int(a.X) * scale; px < int(b.X) * scale; px++)
                if (x + px >= 0 && x + px < _width && y + py >= 0 && y + py < _height) At(x + px, y + py) = tint;
    }
}

void Picture::WritePng(const std::filesystem::path& file) const {
    std::vector<uint8_t> bytes;
    bytes.reserve(_pixels.size() * 3);
    for (const Colour& pixel : _pixels)
        for (int i = 0; i < 3; i++) bytes.push_back(uint8_t(glm::clamp(pixel[i], 0.0f, 1.0f) * 255 + 0.5f));
    std::filesystem::create_directories(file.parent_path());
    if (!stbi_write_png(file.string().c_str(), _width, _height, 3, bytes.data(), _width * 3))
        throw std::runtime_error("cannot write " + file.string());
}
