/*
 * Sets the host's local height from the curve until Duration has passed, leaving its local x and z
 * alone.
 */
#include "battle/figures/effects/attack/CurveHeight.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"

#include <algorithm>

AUTHORED(CurveHeight, Component, Duration, Multiplier, Curve);

void CurveHeight::Begin(float duration) {
    Duration = duration;
    _time = 0;
}

void CurveHeight::OnFrame() {
    // This also keeps a Duration of 0 from reaching the division below.
    if (_time >= Duration) return;
    _time = std::min(_time + engine::Clock::Delta(), Duration);
    glm::vec3 place = Host().Transform().LocalPosition();
    place.y = Curve.At(_time / Duration) * Multiplier;
    Host().Transform().SetLocalPosition(place);
}
