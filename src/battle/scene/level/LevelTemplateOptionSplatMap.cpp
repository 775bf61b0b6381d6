/*
 * Offers the names of the splat maps and hands the chosen one to the material of the ground as
 * "_Control".
 */
#include "battle/scene/level/LevelTemplateOptionSplatMap.h"

#include "engine/authored/Registry.h"
#include "engine/render/Texture.h"
#include "engine/scene/Renderer.h"

AUTHORED(LevelTemplateOptionSplatMap, LevelTemplateOption, SplatMaps);

void LevelTemplateOptionSplatMap::AddToJSON(Groups& groups) const {
    for (const auto& map : SplatMaps) groups[OptionGroup].push_back(map->Name());
}

bool LevelTemplateOptionSplatMap::SetDisplayed(const Names& chosen) {
    auto* renderer = Host().Get<engine::Renderer>();
    // The first map in the list with a chosen name wins; without a match or a renderer nothing
    // changes.
    for (const auto& map : SplatMaps)
        if (renderer && IsIn(chosen, map->Name())) {
            renderer->OwnMaterial().SetTexture("_Control", map);
            return true;
        }
    return false;
}
