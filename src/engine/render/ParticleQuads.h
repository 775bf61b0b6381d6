#pragma once
#include "engine/render/QuadBatch.h"

#include <glm/mat4x4.hpp>
#include <vector>

namespace engine {

class ParticleSystem;

// Adds one quad for each particle, turned to a camera with these axes. `place` leads from the particles'
// space to that of the corners.
void AddParticles(std::vector<QuadVertex>& corners, const ParticleSystem& particles, const glm::mat4& place,
                  glm::vec3 right, glm::vec3 up);

}  // namespace engine
