/*
 * Holds a picture as one row after another in a single vector and leaves the work on whole
 * pictures to the source file.
 */
#pragma once

#include "common/Canvas.h"
#include "figures/kit/Colour.h"

#include <glm/glm.hpp>
#include <string>
#include <vector>

// A canvas of display colours, rows from the top.
class Picture {
  public:
    Picture(int width, int height, Colour fill = Colour(0));

    int Width() const { return _width; }
    int Height() const { return _height; }
    // Doesn't check its arguments: x must be within 0 to Width() - 1 and y within 0 to Height() -
    // 1.
    Colour& At(int x, int y) { return _pixels[size_t(y) * size_t(_width) + size_t(x)]; }
    Colour At(int x, int y) const { return _pixels[size_t(y) * size_t(_width) + size_t(x)]; }

    void Put(const Picture& other, int x, int y);
    void Label(const std::string& text, int x, int y, Colour tint, int scale = 1);
    art::Canvas AsLight() const;

  private:
    int _width = 0;
    int _height = 0;
    std::vector<Colour> _pixels;
};
