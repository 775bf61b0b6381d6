#pragma once

#include "figures/kit/Mesh.h"

#include <array>
#include <glm/glm.hpp>
#include <vector>

// Triangles in a tree of boxes, to find what a ray meets.
class Rays {
  public:
    struct Triangle {
        glm::vec3 A{0}, U{0}, V{0};  // a corner and the two edges that leave it
        std::array<glm::vec3, 3> Normals{};
        std::array<Colour, 3> Tints{};
        bool Glow = false;
        int Owner = 0;
    };
    struct Hit {
        const Triangle* Face = nullptr;
        float Distance = 1e9f;
        float U = 0, V = 0;

        glm::vec3 Normal() const;
        Colour Tint() const;
    };

    void Add(const Mesh& mesh, const glm::mat4& place, int owner = 0);
    void Build();
    Hit Nearest(glm::vec3 from, glm::vec3 along, float reach = 1e9f) const;
    // Whether the ray meets nothing at all.
    bool Free(glm::vec3 from, glm::vec3 along) const;
    // Glowing faces don't block, others only from the front: so a solid doesn't darken points inside itself.
    bool Blocked(glm::vec3 from, glm::vec3 along, float reach) const;
    // Whether a figure (an owner above 0) stands between a place and the light.
    bool Shaded(glm::vec3 from, glm::vec3 light) const;
    bool Empty() const { return _triangles.empty(); }

  private:
    // The part of a triangle that the search reads, kept small for speed.
    struct Face {
        glm::vec3 A{0}, U{0}, V{0}, Out{0};
        bool Glow = false;
        int Owner = 0;
    };
    struct Box {
        glm::vec3 Low{1e9f}, High{-1e9f};
        int First = 0, Count = 0;  // Count 0: split into the boxes First and First + 1
    };

    static bool Meets(const Face& face, glm::vec3 from, glm::vec3 along, float reach, Hit& hit);
    void Split(int box, int depth);
    template <class Visit>
    void Walk(glm::vec3 from, glm::vec3 along, float& reach, Visit visit) const;

    std::vector<Triangle> _triangles;
    std::vector<Face> _faces;  // one for each triangle, in the same order
    std::vector<Box> _boxes;
};
