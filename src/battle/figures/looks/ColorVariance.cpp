#include "battle/figures/looks/ColorVariance.h"

#include "engine/authored/Registry.h"
#include "engine/scene/Renderer.h"

AUTHORED(ColorVariance, SurfaceVariance, Colors);

void ColorVariance::Select(const XXHash& hash) {
    if (Colors.size() < 2) return;
    FinalIndex = Draw(hash, Colors.size());
    for (engine::Renderer* surface : Surfaces())
        surface->OwnMaterial().Set(engine::Material::MainColor, Colors[static_cast<size_t>(FinalIndex)]);
}
