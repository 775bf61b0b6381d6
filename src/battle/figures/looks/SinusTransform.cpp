#include "battle/figures/looks/SinusTransform.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"

#include <glm/trigonometric.hpp>

AUTHORED(SinusTransform, Component, Position, PositionTimerType, PositionTimerSingle, PositionTimerVector);

void SinusTransform::OnStarted() { _orgPosition = Host().Transform().Position(); }

void SinusTransform::OnFrame() {
    if (PositionTimerType == TimerType::None) return;
    const bool single = PositionTimerType == TimerType::Single;
    const glm::dvec3 speed(single ? glm::vec3(PositionTimerSingle) : PositionTimerVector);
    Host().Transform().SetPosition(_orgPosition +
                                   Position * glm::vec3(glm::sin(speed * engine::Clock::Time())));
}
