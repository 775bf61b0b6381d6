#include "engine/scene/MeshRenderer.h"

#include "engine/authored/Registry.h"

namespace engine {

Bounds MeshRenderer::Bounds() const {
    const glm::mat4& place = Host().Transform().Matrix();
    return BoundsAt(Mesh ? Mesh->Bounds() : engine::Bounds{}, place);
}

void MeshRenderer::Show(DrawList& list) {
    if (!Mesh) return;
    const glm::mat4& place = Host().Transform().Matrix();
    if (MaySee(list, Mesh->Bounds(), place)) Add(list, *Mesh, place);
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
        draw.Material = SharedMaterial(std::min(draw.Part, static_cast<int>(Materials.size()) - 1));
        static const Material plain;
        if (!draw.Material) draw.Material = &plain;
        list.Add(draw);
    }
}

AUTHORED(MeshRenderer, Renderer, Mesh, Color, Shadow);

}  // namespace engine
