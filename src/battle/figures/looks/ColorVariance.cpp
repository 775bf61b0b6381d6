#include "battle/figures/looks/ColorVariance.h"

#include "engine/authored/Registry.h"
#include "engine/scene/Renderer.h"

#include <map>

AUTHORED(ColorVariance, SurfaceVariance, Colors);

// Parts that shared a material share the new one too, so that they are still drawn together.
void ColorVariance::Select(const XXHash& hash) {
    if (Colors.size() < 2) return;
    FinalIndex = Draw(hash, Colors.size());
    std::map<const engine::Material*, std::shared_ptr<engine::Material>> painted;
    for (engine::Renderer* surface : Surfaces()) {
        const engine::Material* plain = surface->SharedMaterial();
        std::shared_ptr<engine::Material>& paint = painted[plain];
        if (!paint) {
            paint = plain ? plain->Copied() : std::make_shared<engine::Material>();
            paint->Owner = 0;
            paint->Set(engine::Material::MainColor, Colors[static_cast<size_t>(FinalIndex)]);
        }
        surface->SetMaterial(paint);
    }
}
