#pragma once
#include "engine/scene/SelfRemoval.h"

// Gives a particle effect back to the pool when it is over.
// No asset uses it yet.
class ParticlePoolDespawn : public engine::SelfRemoval {};
