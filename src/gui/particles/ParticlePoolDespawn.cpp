/*
 * Only registers the type; all its behaviour comes from SelfRemoval.
 */
#include "gui/particles/ParticlePoolDespawn.h"

#include "engine/authored/Registry.h"

AUTHORED(ParticlePoolDespawn, SelfRemoval);
