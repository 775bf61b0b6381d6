#include "battle/figures/looks/AnimateMaterial.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/data/Random.h"
#include "engine/scene/MeshRenderer.h"

#include <glm/glm.hpp>

AUTHORED(AnimateMaterial, Component, Speed, RandomTimer, RandomOffsetRange);

void AnimateMaterial::OnFrame() {
    if (_offsetTimer > 0) {
        _offsetTimer -= engine::Clock::UnscaledDelta();
        if (_offsetTimer <= 0) {
            _offset = engine::Random::Float(0, RandomOffsetRange);
            _offsetTimer = engine::Random::Float(0.1f, RandomTimer);
        }
    }
    // The texture repeats, so only the fraction of the offset counts: after weeks the whole would be too
    // large to be exact.
    const glm::dvec2 way = glm::dvec2(Speed) * (engine::Clock::UnscaledTime() + _offset);
    if (auto* renderer = Host().Get<engine::MeshRenderer>())
        renderer->OwnMaterial().SetOffset("_DetailAlbedoMap", glm::fract(way));
}
