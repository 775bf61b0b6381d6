/*
 * Adds an amount drawn from the hash to each axis' scale, so the same hash gives the same shape.
 */
#include "battle/figures/looks/ScaleVariance.h"

#include "engine/authored/Registry.h"
#include "engine/core/Object.h"
#include "foundation/records/HashFunction.h"

AUTHORED(ScaleVariance, Variance, ScaleDelta);

void ScaleVariance::Select(const XXHash& hash) {
    if (ScaleDelta <= 0) return;
    // The axes use Offset, Offset + 10 and Offset + 20, so that each gets its own amount.
    const auto grown = [&](int32_t axis) { return hash.Range(-ScaleDelta, ScaleDelta, Offset + axis * 10); };
    engine::Transform& place = Host().Transform();
    place.SetLocalScale(place.LocalScale() + glm::vec3(grown(0), grown(1), grown(2)));
}
