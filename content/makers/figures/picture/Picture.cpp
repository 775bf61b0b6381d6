/*
 * Fills, pastes, letters and converts pictures in display colours; what falls outside the target
 * is cut off, so Put and Label take any position.
 */
#include "figures/picture/Picture.h"

#include "common/Canvas.h"

#include <cmath>

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#include <stb/stb_easy_font.h>
#pragma GCC diagnostic pop

Picture::Picture(int width, int height, Colour fill)
    : _width(width), _height(height), _pixels(size_t(width) * size_t(height), fill) {}

void Picture::Put(const Picture& other, int x, int y) {
    for (int row = 0; row < other._height; ++row)
        for (int column = 0; column < other._width; ++column)
            if (x + column >= 0 && x + column < _width && y + row >= 0 && y + row < _height)
                At(x + column, y + row) = other.At(column, row);
}

void Picture::Label(const std::string& text, int x, int y, Colour tint, int scale) {
    struct Corner {
        float X, Y, Z;
        unsigned char Rgba[4];
    };
    // Room for 20 quads of four corners per character. The font writes corners of 16 bytes, which
    // Corner has to match.
    std::vector<Corner> corners(text.size() * 80 + 4);
    // The font takes a pointer to text it could change, so it gets a copy.
    std::string copy = text;
    int quads =
        stb_easy_font_print(0, 0, copy.data(), nullptr, corners.data(), int(corners.size() * sizeof(Corner)));
    for (int q = 0; q < quads; ++q) {
        // Corners 0 and 2 lie opposite each other, so they span the whole quad.
        const Corner &a = corners[size_t(q) * 4], &b = corners[size_t(q) * 4 + 2];
        for (int py = int(a.Y) * scale; py < int(b.Y) * scale; ++py)
            for (int px = int(a.X) * scale; px < int(b.X) * scale; ++px)
                if (x + px >= 0 && x + px < _width && y + py >= 0 && y + py < _height)
                    At(x + px, y + py) = tint;
    }
}

art::Canvas Picture::AsLight() const {
    art::Canvas canvas(_width, _height);
    for (int y = 0; y < _height; ++y)
        for (int x = 0; x < _width; ++x) {
            // Clamped first, since blends and added lights can leave the range from 0 to 1.
            const Colour c = At(x, y).Clamped();
            canvas.At(x, y) = {art::ToLight(c.Red), art::ToLight(c.Green), art::ToLight(c.Blue), 1};
        }
    return canvas;
}
