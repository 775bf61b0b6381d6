#pragma once
#include "engine/render/QuadBatch.h"

#include <glm/mat4x4.hpp>
#include <vector>

namespace engine {

class ParticleSystem;

// One quad a particle, turned towards a viewer who looks along the two axes. The place leads from where the
// particles are counted to where they are drawn.
void AddParticles(std::vector<QuadVertex>& corners, const ParticleSystem& particles, const glm::mat4& place,
                  glm::vec3 right, glm::vec3 up);

}  // namespace engine
