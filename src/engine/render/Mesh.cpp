/*
 * Builds simple shapes as triangle lists and finds shared meshes by name. The shapes push vertices
 * with normals, let AddTriangle() settle the winding, and end in Finished(), which makes one part
 * of all corners and calls Changed(). Load() asks a cache, which uses Find() for a built-in shape
 * or a model's node, with a box to fall back on. Changed() renews the version and the bounds, so
 * it has to follow edits of the vertices.
 */
#include "engine/render/Mesh.h"

#include "engine/core/AssetCache.h"
#include "engine/core/Log.h"
#include "engine/render/Model.h"
#include "engine/render/gl/Context.h"

#include <cmath>
#include <glm/glm.hpp>
#include <glm/gtc/constants.hpp>

namespace engine {
namespace {

// Adds a triangle whose front is on the side to which its normals point.
void AddTriangle(Mesh& mesh, uint32_t a, uint32_t b, uint32_t c) {
    const auto at = [&mesh](uint32_t i) { return mesh.Vertices[i].Position; };
    const glm::vec3 normal = mesh.Vertices[a].Normal + mesh.Vertices[b].Normal + mesh.Vertices[c].Normal;
    // In left-handed space a front that runs counter-clockwise has its cross product pointing away
    // from the viewer, against the normals. If it points along them, two corners are swapped. The
    // vertices therefore need their normals before this call.
    if (glm::dot(glm::cross(at(b) - at(a), at(c) - at(a)), normal) > 0) std::swap(b, c);
    mesh.Corners.insert(mesh.Corners.end(), {a, b, c});
}

// `right` and `up` reach from the center to the edges, so they are half the face's size. Corner
// (-1, 1) gets the uv (0, 1). Each face adds four vertices of its own, which keeps its normal flat
// at shared edges.
void AddFace(Mesh& mesh, glm::vec3 center, glm::vec3 right, glm::vec3 up, glm::vec3 normal) {
    const auto first = static_cast<uint32_t>(mesh.Vertices.size());
    for (const glm::vec2& corner : {glm::vec2(-1, -1), {1, -1}, {1, 1}, {-1, 1}})
        mesh.Vertices.push_back({center + right * corner.x + up * corner.y, normal, corner * 0.5f + 0.5f});
    AddTriangle(mesh, first, first + 1, first + 2);
    AddTriangle(mesh, first, first + 2, first + 3);
}

std::shared_ptr<Mesh> Finished(std::shared_ptr<Mesh> mesh, std::string name) {
    mesh->Name = std::move(name);
    mesh->Parts = {{0, static_cast<uint32_t>(mesh->Corners.size())}};
    mesh->Changed();
    return mesh;
}

std::shared_ptr<Mesh> Find(std::string_view name) {
    if (name == "box") return Mesh::Box();
    if (name == "quad") return Mesh::Quad();
    if (name == "disc") return Mesh::Disc();
    if (name == "sphere") return Mesh::Sphere();
    // Cuts at the last slash, so a model's name may hold slashes itself: "props/tree/leaf" is node
    // "leaf" of model "props/tree". A node without a mesh counts as missing.
    if (const size_t cut = name.rfind('/'); cut != std::string_view::npos) {
        const auto model = Model::Load(name.substr(0, cut));
        const int node = model->Find(name.substr(cut + 1));
        if (node >= 0 && model->Nodes[static_cast<size_t>(node)].Mesh)
            return model->Nodes[static_cast<size_t>(node)].Mesh;
    }
    LogError("There is no mesh " + std::string(name));
    return nullptr;
}

}  // namespace

Mesh::~Mesh() {
    // OpenGL names mean something only in their own context. Deleting them in another could hit
    // objects that happen to have the same numbers there.
    if (_context == 0 || _context != gl::Context()) return;
    glDeleteVertexArrays(1, &_native[0]);
    glDeleteBuffers(2, &_native[1]);
}

std::shared_ptr<Mesh> Mesh::Load(std::string_view name) {
    static AssetCache<Mesh> meshes(Forget::WhenUnused);
    return meshes.Get(
        name, [name] { return Find(name); }, [] { return Box(); });
}

std::shared_ptr<Mesh> Mesh::Box(glm::vec3 size) {
    auto mesh = std::make_shared<Mesh>();
    const glm::vec3 half = size / 2.f;
    for (int axis = 0; axis < 3; ++axis)
        for (const float side : {-1.f, 1.f}) {
            glm::vec3 normal(0), right(0), up(0);
            normal[axis] = side;
            // `up` must not be parallel to the normal, so the top and bottom faces take z and the
            // others y. For normal (0, 0, -1) this gives right = (1, 0, 0), as in Quad().
            up[axis == 1 ? 2 : 1] = 1;
            right = glm::cross(up, -normal);
            AddFace(*mesh, normal * half, right * half, up * half, normal);
        }
    return Finished(std::move(mesh), "box");
}

std::shared_ptr<Mesh> Mesh::Quad(glm::vec2 size) {
    auto mesh = std::make_shared<Mesh>();
    AddFace(*mesh, glm::vec3(0), {size.x / 2, 0, 0}, {0, size.y / 2, 0}, {0, 0, -1});
    return Finished(std::move(mesh), "quad");
}

std::shared_ptr<Mesh> Mesh::Disc(float radius, int corners) {
    auto mesh = std::make_shared<Mesh>();
    mesh->Vertices.push_back({glm::vec3(0), {0, 1, 0}, {0.5f, 0.5f}});
    // The first rim point is repeated at the full turn, so the triangles can use i + 1 without
    // wrapping. With 32 corners that makes 34 vertices, the center included.
    for (int i = 0; i <= corners; ++i) {
        const float angle = glm::two_pi<float>() * static_cast<float>(i) / static_cast<float>(corners);
        const glm::vec2 at(std::cos(angle), std::sin(angle));
        mesh->Vertices.push_back({glm::vec3(at.x, 0, at.y) * radius, {0, 1, 0}, at * 0.5f + 0.5f});
    }
    for (int i = 1; i <= corners; ++i)
        AddTriangle(*mesh, 0, static_cast<uint32_t>(i), static_cast<uint32_t>(i + 1));
    return Finished(std::move(mesh), "disc");
}

std::shared_ptr<Mesh> Mesh::Sphere(float radius, int rings) {
    auto mesh = std::make_shared<Mesh>();
    const int around = rings * 2;
    // The column at the seam is stored twice, with u = 0 and u = 1, so that the texture does not
    // run backwards across the last strip. 12 rings give 13 rows of 25 vertices, from the bottom
    // pole up.
    for (int ring = 0; ring <= rings; ++ring)
        for (int i = 0; i <= around; ++i) {
            const glm::vec2 uv(static_cast<float>(i) / static_cast<float>(around),
                               static_cast<float>(ring) / static_cast<float>(rings));
            const float turn = uv.x * glm::two_pi<float>(), tilt = (uv.y - 0.5f) * glm::pi<float>();
            const glm::vec3 normal(std::cos(tilt) * std::cos(turn), std::sin(tilt),
                                   std::cos(tilt) * std::sin(turn));
            mesh->Vertices.push_back({normal * radius, normal, uv});
        }
    const auto at = [around](int ring, int i) { return static_cast<uint32_t>(ring * (around + 1) + i); };
    for (int ring = 0; ring < rings; ++ring)
        for (int i = 0; i < around; ++i) {
            // At a pole a whole row lies on one point, so one triangle of each square would have
            // no area. The first and last ring skip that one.
            if (ring > 0) AddTriangle(*mesh, at(ring, i), at(ring, i + 1), at(ring + 1, i + 1));
            if (ring < rings - 1) AddTriangle(*mesh, at(ring, i), at(ring + 1, i + 1), at(ring + 1, i));
        }
    return Finished(std::move(mesh), "sphere");
}

void Mesh::Changed() {
    _version = NewVersion();
    _bounds = {};
    if (Vertices.empty()) return;
    // Starts from a real vertex, since starting from zero would always take in the origin. An
    // empty mesh keeps bounds of zero.
    _bounds = {Vertices[0].Position, Vertices[0].Position};
    for (const MeshVertex& vertex : Vertices) {
        _bounds.Min = glm::min(_bounds.Min, vertex.Position);
        _bounds.Max = glm::max(_bounds.Max, vertex.Position);
    }
}

}  // namespace engine
