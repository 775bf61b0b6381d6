/*
 * Offers the names of the ordinary materials and puts the chosen one on the renderer of the same
 * object.
 */
#include "battle/scene/level/LevelTemplateOptionMaterial.h"

#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/render/Material.h"
#include "engine/scene/Renderer.h"
#include "foundation/look/QualityByPlatform.h"

#include <fmt/format.h>

AUTHORED(LevelTemplateOptionMaterial, LevelTemplateOption, Materials, MaterialsHQ);

void LevelTemplateOptionMaterial::AddToJSON(Groups& groups) const {
    for (size_t i = 0; i < Materials.size(); ++i) {
        engine::LogInfo(fmt::format("MAT: {} {}", i, Materials[i]->Name()));
        groups[OptionGroup].push_back(Materials[i]->Name());
    }
}

bool LevelTemplateOptionMaterial::SetDisplayed(const Names& chosen) {
    auto* renderer = Host().Get<engine::Renderer>();
    if (!renderer) return false;
    // The order of the material list decides, not the order of the names: the first material with
    // a chosen name wins.
    const auto show = [&](const auto& materials) {
        for (const auto& material : materials)
            if (IsIn(chosen, material->Name())) {
                renderer->SetMaterial(material);
                return true;
            }
        return false;
    };
    const bool isGood = QualityByPlatform::Instance && QualityByPlatform::Instance->UseTerrainShaderHQ;
    // The better set is tried first. If it has no material of a chosen name, the ordinary one is
    // used, so MaterialsHQ may be incomplete.
    return (isGood && show(MaterialsHQ)) || show(Materials);
}
