#include "battle/figures/looks/SurfaceVariance.h"

#include "engine/authored/Registry.h"
#include "engine/scene/Renderer.h"

AUTHORED(SurfaceVariance, ListVariance, Renderers);

std::vector<engine::Renderer*> SurfaceVariance::Surfaces() const {
    std::vector<engine::Renderer*> surfaces;
    for (const auto& renderer : Renderers)
        if (renderer) surfaces.push_back(renderer.Get());
    if (Renderers.empty())
        if (auto* own = Host().Get<engine::Renderer>()) surfaces.push_back(own);
    return surfaces;
}
