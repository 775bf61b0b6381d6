/*
 * Waits for the end of an effect and returns its object to the pool. OnFrame counts Timer down, or
 * without one looks for living particles below the object; OnDisabled ends the wait early.
 */
#include "engine/scene/SelfRemoval.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Pool.h"
#include "engine/scene/ParticlePlayer.h"

#include <algorithm>
#include <utility>

namespace engine {

AUTHORED(SelfRemoval, Component, Root, Timer);

void SelfRemoval::OnEnabled() {
    _left = Timer;
    _removing = false;
}

void SelfRemoval::OnFrame() {
    _left -= Clock::Delta();
    if (Timer > 0 ? _left <= 0 : !HasParticles()) Remove();
}

bool SelfRemoval::HasParticles() const {
    const auto players = Host().GetAllBelow<ParticlePlayer>();
    return std::any_of(players.begin(), players.end(), [](const auto* player) { return player->AnyAlive(); });
}

void SelfRemoval::OnDisabled() { Remove(); }

void SelfRemoval::Remove() {
    // The flag is set before the call: if returning the object switches this component off,
    // OnDisabled comes back here and must not return it twice.
    if (!std::exchange(_removing, true)) Pool::Return(Root ? *Root : Host());
}

}  // namespace engine
