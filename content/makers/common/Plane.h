#pragma once

#include <cstddef>
#include <glm/glm.hpp>
#include <vector>

namespace art {

// One value for each pixel: a mask, a height, a distance.
class Plane {
  public:
    Plane() = default;
    Plane(int width, int height, float value = 0)
        : Width(width), Height(height), Values(size_t(width) * size_t(height), value) {}

    float& At(int x, int y) { return Values[size_t(y) * size_t(Width) + size_t(x)]; }
    float At(int x, int y) const { return Values[size_t(y) * size_t(Width) + size_t(x)]; }

    // The value at a place between pixels. Places outside the plane have the value of the nearest pixel.
    float Sample(glm::vec2 at) const;
    // How the value rises to the right and downwards.
    glm::vec2 Slope(int x, int y) const;

    int Width = 0;
    int Height = 0;
    std::vector<float> Values{};
};

// A soft blur; `radius` is one standard deviation in pixels.
Plane Blurred(const Plane& plane, float radius);

// Distance in pixels to the border of the mask: above 0 inside, below 0 outside.
Plane Distance(const Plane& mask);

// The mask with gaps narrower than `width` pixels closed.
Plane Closed(const Plane& mask, float width);

// The mask with everything filled that its outline encloses.
Plane Filled(const Plane& mask);

// Which connected part of the mask each pixel belongs to, counted from 0 for the largest; -1 where there is
// none.
std::vector<int> Parts(const Plane& mask);

}  // namespace art
