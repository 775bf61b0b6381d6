/*
 * Draws a mesh part by part and tests rays against its triangles. Show and Cast both ask the
 * virtual Shown() for the mesh and its place, so a subclass that replaces it changes what is drawn
 * and what is hit together. Show leaves out a mesh that the camera cannot see.
 */
#include "engine/scene/MeshRenderer.h"

#include "engine/authored/Registry.h"

#include <glm/geometric.hpp>
#include <glm/matrix.hpp>

namespace engine {

Bounds MeshRenderer::Bounds() const {
    const glm::mat4& place = Host().Transform().Matrix();
    return BoundsAt(Mesh ? Mesh->Bounds() : engine::Bounds{}, place);
}

MeshRenderer::Placed MeshRenderer::Shown() { return {Mesh.get(), Host().Transform().Matrix()}; }

void MeshRenderer::Show(DrawList& list) {
    const Placed shown = Shown();
    if (shown.Mesh && MaySee(list, shown.Mesh->Bounds(), shown.Place)) Add(list, *shown.Mesh, shown.Place);
}

std::optional<float> MeshRenderer::Cast(const Ray& ray) {
    // While switched off, an empty Placed stands in, whose null mesh ends the cast on the next
    // line.
    const Placed shown = IsWorking() ? Shown() : Placed();
    if (!shown.Mesh || std::abs(glm::determinant(glm::mat3(shown.Place))) < 1e-20f) return {};
    const engine::Mesh& mesh = *shown.Mesh;
    const glm::mat4 back = glm::inverse(shown.Place);
    const glm::vec3 way = glm::mat3(back) * ray.Direction;
    const Ray local{back * glm::vec4(ray.Origin, 1), glm::normalize(way)};
    // The box is a cheap test that spares most rays the walk over all triangles.
    if (!HitBox(local, mesh.Bounds().Center(), mesh.Bounds().Size())) return {};
    std::optional<float> nearest;
    // Three corners make a triangle; `i + 2` keeps an incomplete last group from being read.
    for (size_t i = 0; i + 2 < mesh.Corners.size(); i += 3) {
        const auto corner = [&](size_t j) { return mesh.Vertices[mesh.Corners[i + j]].Position; };
        const auto hit = HitTriangle(local, corner(0), corner(1), corner(2));
        if (hit && (!nearest || *hit < *nearest)) nearest = hit;
    }
    // All triangles were measured along the same local ray, so one division at the end brings the
    // nearest distance into world units.
    if (nearest) *nearest /= glm::length(way);
    return nearest;
}

void MeshRenderer::Add(DrawList& list, const engine::Mesh& mesh, const glm::mat4& place) {
    MeshDraw draw;
    draw.Mesh = &mesh;
    draw.Place = place;
    draw.Tint = Color;
    draw.Shadow = Shadow;
    draw.Order = SortingOrder();
    for (size_t part = 0; part < mesh.Parts.size(); ++part) {
        // A mesh with more parts than materials shows the rest with the last one.
        draw.Part = static_cast<int>(part);
        // With 2 materials, parts 0 to 3 use materials 0, 1, 1 and 1. With no materials the index
        // is -1, for which SharedMaterial gives null.
        draw.Material = SharedMaterial(std::min(draw.Part, static_cast<int>(Materials.size()) - 1));
        // Static, because the draw list gets only a pointer to it, which must not end with this
        // call.
        static const Material plain;
        if (!draw.Material) draw.Material = &plain;
        list.Add(draw);
    }
}

AUTHORED(MeshRenderer, Renderer, Mesh, Color, Shadow);

}  // namespace engine
