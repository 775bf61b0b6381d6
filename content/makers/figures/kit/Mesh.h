#pragma once

#include "figures/kit/Colour.h"

#include <cstdint>
#include <glm/glm.hpp>
#include <vector>

class Shape;

// What is drawn: triangles over shared vertices, with the normals that the creases of the shape ask for.
struct Mesh {
    struct Vertex {
        glm::vec3 At{0};
        glm::vec3 Normal{0, 1, 0};
        Colour Tint{1};
    };

    static Mesh From(const Shape& shape);
    size_t TriangleCount() const { return (Solid.size() + Glow.size()) / 3; }

    std::vector<Vertex> Vertices;
    std::vector<uint32_t> Solid;  // the numbers of three vertices for each triangle
    std::vector<uint32_t> Glow;   // the same for triangles that shine by themselves
};
