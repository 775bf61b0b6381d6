/*
 * Starts each listed particle player when the component is switched on and ends its emission when
 * the component is switched off, skipping empty entries.
 */
#include "battle/figures/animators/ParticleSystemAnimator.h"

#include "engine/authored/Registry.h"
#include "engine/scene/ParticlePlayer.h"

AUTHORED(ParticleSystemAnimator, Component, ParticleSystems);

void ParticleSystemAnimator::OnEnabled() {
    for (const auto& particles : ParticleSystems)
        if (particles) particles->Play();
}

void ParticleSystemAnimator::OnDisabled() {
    for (const auto& particles : ParticleSystems)
        if (particles) particles->StopEmitting();
}
