#include "battle/figures/looks/AnimateMaterial.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/data/Random.h"
#include "engine/scene/MeshRenderer.h"

AUTHORED(AnimateMaterial, Component, Speed, RandomTimer, RandomOffsetRange);

void AnimateMaterial::OnFrame() {
    if (_offsetTimer > 0) {
        _offsetTimer -= engine::Clock::UnscaledDelta();
        if (_offsetTimer <= 0) {
            _offset = engine::Random::Float(0, RandomOffsetRange);
            _offsetTimer = engine::Random::Float(0.1f, RandomTimer);
        }
    }
    const auto way = static_cast<float>(engine::Clock::UnscaledTime() + _offset);
    if (auto* renderer = Host().Get<engine::MeshRenderer>())
        renderer->OwnMaterial().SetOffset("_DetailAlbedoMap", Speed * way);
}
