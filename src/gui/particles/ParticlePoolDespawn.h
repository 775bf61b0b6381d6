#pragma once
#include "engine/scene/SelfRemoval.h"

// Gives a particle effect back to the pool when it is over.
class ParticlePoolDespawn : public engine::SelfRemoval {};
