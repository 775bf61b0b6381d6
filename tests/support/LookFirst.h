#pragma once
#include "engine/core/World.h"
#include "engine/ui/PointerEvents.h"

// Waits until a player could have seen what lies there, 60 frames at most.
inline void LookFirst(glm::vec2 at) {
    for (int i = 0; i < 60 && engine::Pointer::IsTooSoon(at); ++i) engine::World::Instance().Frame(0.02);
}
