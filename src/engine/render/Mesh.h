#pragma once
#include "engine/render/Sum.h"

#include <array>
#include <cstdint>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct MeshVertex {
    glm::vec3 Position{0};
    glm::vec3 Normal{0, 1, 0};
    glm::vec2 Uv{0, 0};
    uint32_t Tint = 0xffffffff;
};

struct MeshWeights {  // the joints that move a vertex, and the weight of each
    std::array<uint16_t, 4> Joints{};
    glm::vec4 Weights{0};
};

struct Bounds {
    glm::vec3 Min{0}, Max{0};
    glm::vec3 Center() const { return (Min + Max) * 0.5f; }
    glm::vec3 Size() const { return Max - Min; }
};

// Triangles; their front is where they run counter-clockwise on the screen. Each part has a material of its
// own.
class Mesh {
  public:
    struct Part {
        uint32_t First = 0, Count = 0;  // first corner and number of corners
    };

    Mesh() = default;
    ~Mesh();
    Mesh(const Mesh&) = delete;
    Mesh& operator=(const Mesh&) = delete;

    // "box", "quad", "disc" or "sphere" of size 1, or "<model>/<node>": the mesh of a node in the asset
    // <model>.glb. Meshes are shared. A missing one is replaced by a box, with a line in the log.
    static std::shared_ptr<Mesh> Load(std::string_view name);
    static std::shared_ptr<Mesh> Box(glm::vec3 size = glm::vec3(1));
    static std::shared_ptr<Mesh> Quad(glm::vec2 size = glm::vec2(1));          // upright, seen from -z
    static std::shared_ptr<Mesh> Disc(float radius = 0.5f, int corners = 32);  // lying, seen from above
    static std::shared_ptr<Mesh> Sphere(float radius = 0.5f, int rings = 12);

    void Changed();  // call it after writing vertices or corners
    const engine::Bounds& Bounds() const { return _bounds; }
    uint64_t Version() const { return _version; }  // changes with each call of Changed()

    std::string Name{};
    std::vector<MeshVertex> Vertices{};
    std::vector<MeshWeights> Weights{};  // as many as vertices, or none for a rigid mesh
    std::vector<uint32_t> Corners{};
    std::vector<Part> Parts{};

  private:
    friend class Painter;
    engine::Bounds _bounds{};
    uint64_t _version = NewVersion();
    mutable uint64_t _handedOver = 0;  // the version that the graphics card has
    mutable uint32_t _native[3] = {0, 0, 0}, _context = 0;
};

}  // namespace engine
