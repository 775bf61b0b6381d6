#include "battle/figures/looks/TextureVariance.h"

#include "engine/authored/Registry.h"
#include "engine/render/Texture.h"
#include "engine/scene/Renderer.h"

AUTHORED(TextureVariance, SurfaceVariance, Textures);

std::vector<std::string> TextureVariance::Names() const {
    std::vector<std::string> names;
    for (const auto& texture : Textures) names.push_back(texture ? texture->Name() : std::string());
    return names;
}

void TextureVariance::Select(const XXHash& hash) {
    if (Textures.size() < 2) return;
    FinalIndex = Draw(hash, Textures.size());
    for (engine::Renderer* surface : Surfaces())
        surface->OwnMaterial().SetTexture(engine::Material::MainTexture,
                                          Textures[static_cast<size_t>(FinalIndex)]);
}
