/*
 * Varies the angle and size of its object once, when it starts.
 */
#include "battle/figures/looks/RandomTransform.h"

#include "engine/authored/Registry.h"
#include "engine/core/Object.h"
#include "engine/data/Random.h"

AUTHORED(RandomTransform, Component);

void RandomTransform::OnStarted() {
    engine::Transform& place = Host().Transform();
    place.SetLocalAngles({0, 0, static_cast<float>(engine::Random::Int(0, 360))});
    // Multiplies the authored scale, so 2 becomes 1.6 to 2, whereas the angles are replaced.
    place.SetLocalScale(place.LocalScale() * engine::Random::Float(0.8f, 1));
}
