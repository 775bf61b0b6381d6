#pragma once
#include "engine/core/World.h"
#include "engine/ui/PointerEvents.h"

// A player looks before he taps: on what has just come he waits as long as it does not listen yet.
inline void LookFirst(glm::vec2 at) {
    for (int i = 0; i < 60 && engine::Pointer::IsTooSoon(at); ++i) engine::World::Instance().Frame(0.02);
}
