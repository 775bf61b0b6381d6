#pragma once
#include "engine/core/World.h"
#include "engine/ui/PointerEvents.h"

// Waits until the player has had time to see what lies at this point, so that a tap counts: 60 frames at
// most.
inline void LookFirst(glm::vec2 at) {
    for (int i = 0; i < 60 && engine::Pointer::IsTooSoon(at); ++i) engine::World::Instance().Frame(0.02);
}
