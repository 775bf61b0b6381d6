/*
 * While Realtime is set, puts all particles below its object at the moment Time again in each
 * frame; otherwise it does nothing.
 */
#include "battle/figures/looks/ParticleFreeze.h"

#include "engine/authored/Registry.h"
#include "engine/core/Object.h"
#include "engine/scene/ParticlePlayer.h"

AUTHORED(ParticleFreeze, Component, Time, Realtime);

void ParticleFreeze::OnFrame() {
    if (!Realtime) return;
    for (engine::ParticlePlayer* particles : Host().GetAllBelow<engine::ParticlePlayer>())
        particles->Simulate(Time, false);
}
