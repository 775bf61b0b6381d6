/*
 * Builds drawable triangles from a shape. A first pass over the faces gathers their area-weighted
 * normals and which faces meet at a position; a second gives each corner a normal smoothed over
 * neighbours within the crease angle, and merges corners that agree in position, normal, tint and
 * glow. Faces without area are dropped.
 */
#include "figures/kit/Mesh.h"

#include "figures/kit/Shape.h"

#include <array>
#include <cmath>
#include <map>
#include <tuple>

using glm::vec3;

namespace {
// Rounds to steps of 1/4096, so that points apart by float noise mostly share a key: 0.5 and
// 0.50001 both give 2048.
std::array<int, 3> Cell(vec3 p) {
    glm::ivec3 c(glm::round(p * 4096.0f));
    return {c.x, c.y, c.z};
}
}  // namespace

Mesh Mesh::From(const Shape& shape) {
    const auto& faces = shape.Faces;
    std::vector<vec3> normals;
    std::map<std::array<int, 3>, std::vector<int>> around;
    for (size_t i = 0; i < faces.size(); ++i) {
        const Shape::Face& f = faces[i];
        vec3 a = shape.Points[f.A], b = shape.Points[f.B], c = shape.Points[f.C];
        normals.push_back(glm::cross(b - a, c - a));  // not normalised: larger faces count for more
        for (const vec3& p : {a, b, c}) around[Cell(p)].push_back(int(i));
    }
    Mesh mesh;
    std::map<std::tuple<std::array<int, 3>, std::array<int, 3>, std::array<int, 3>, bool>, uint32_t> known;
    for (size_t i = 0; i < faces.size(); ++i) {
        const Shape::Face& f = faces[i];
        if (glm::length(normals[i]) < 1e-10f) continue;
        vec3 own = glm::normalize(normals[i]);
        for (int point : {f.A, f.B, f.C}) {
            vec3 sum = normals[i];
            for (int other : around[Cell(shape.Points[point])]) {
                if (other == int(i) || f.Crease <= 0 || glm::length(normals[other]) < 1e-10f) continue;
                // The smaller crease decides: with 30 and 60, faces 45 degrees apart keep a hard
                // edge.
                float crease = std::min(f.Crease, faces[other].Crease);
                if (glm::dot(own, glm::normalize(normals[other])) > std::cos(glm::radians(crease)))
                    sum += normals[other];
            }
            Vertex v{shape.Points[point], glm::normalize(sum), shape.Tints[point]};
            // Glow is part of the key because Bake skips the vertices of glowing triangles; a
            // shared one would leave a solid corner unlit.
            auto [entry, fresh] = known.try_emplace(
                {Cell(v.At), Cell(v.Normal), Cell(v.Tint.Parts()), f.Glow}, uint32_t(mesh.Vertices.size()));
            if (fresh) mesh.Vertices.push_back(v);
            (f.Glow ? mesh.Glow : mesh.Solid).push_back(entry->second);
        }
    }
    return mesh;
}
