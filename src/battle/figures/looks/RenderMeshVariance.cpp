/*
 * Picks a mesh by hash or forced name and gives it to the renderer, whose object and materials
 * stay as they are.
 */
#include "battle/figures/looks/RenderMeshVariance.h"

#include "engine/authored/Registry.h"
#include "engine/scene/SkinnedMeshRenderer.h"

AUTHORED(RenderMeshVariance, ListVariance, Meshes, Renderer);

std::vector<std::string> RenderMeshVariance::Names() const {
    std::vector<std::string> names;
    for (const auto& mesh : Meshes) names.push_back(mesh ? mesh->Name : std::string());
    return names;
}

void RenderMeshVariance::Select(const XXHash& hash) {
    if (Meshes.empty()) return;
    FinalIndex = Choose(hash, Meshes.size());
    // The index is -1 if no mesh has the forced name.
    if (FinalIndex < 0 || !Renderer) return;
    // A gap in the list keeps the mesh that the renderer has.
    if (const auto& mesh = Meshes[static_cast<size_t>(FinalIndex)]) Renderer->Mesh = mesh;
}
