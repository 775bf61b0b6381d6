/*
 * Picks a material by forced name, by hash or from another variance, and puts it on all its
 * surfaces.
 */
#include "battle/figures/looks/MaterialVariance.h"

#include "engine/authored/Registry.h"
#include "engine/scene/Renderer.h"

AUTHORED(MaterialVariance, SurfaceVariance, InheritSelectIndexFrom, Materials);

std::vector<std::string> MaterialVariance::Names() const {
    std::vector<std::string> names;
    if (InheritSelectIndexFrom) return names;
    for (const auto& material : Materials) names.push_back(material ? material->Name() : std::string());
    return names;
}

std::optional<std::vector<std::string>> MaterialVariance::GetOptions() const {
    // A variance that follows another offers no choice of its own.
    return InheritSelectIndexFrom ? std::nullopt : SurfaceVariance::GetOptions();
}

void MaterialVariance::Select(const XXHash& hash) {
    if (Materials.empty()) return;
    if (InheritSelectIndexFrom)
        FinalIndex = InheritSelectIndexFrom->FinalIndex;
    else
        FinalIndex = HasOption(ForceOption) ? Forced() : Draw(hash, Materials.size());
    // A followed list may be longer: index 3 with two materials here changes nothing.
    if (FinalIndex < 0 || FinalIndex >= static_cast<int32_t>(Materials.size())) return;
    for (engine::Renderer* surface : Surfaces())
        surface->SetMaterial(Materials[static_cast<size_t>(FinalIndex)]);
}
