/*
 * Turns live particles into camera-facing quads, appended to the caller's vertices. Each
 * particle's place, size, turn and colour are worked out from the system's settings, which it only
 * reads. Corners come in the order that QuadBatch expects: bottom left, top left, top right,
 * bottom right.
 */
#include "engine/render/ParticleQuads.h"

#include "engine/render/Bitmap.h"
#include "engine/render/ParticleSystem.h"

#include <algorithm>
#include <cmath>
#include <glm/glm.hpp>

namespace engine {

void AddParticles(std::vector<QuadVertex>& corners, const ParticleSystem& particles, const glm::mat4& place,
                  glm::vec3 right, glm::vec3 up) {
    const ParticleSettings& settings = particles.Settings;
    // Only the scale of the x axis counts, so an unevenly scaled emitter still gives square quads.
    const float scale = glm::length(glm::vec3(place[0]));
    corners.reserve(corners.size() + particles.Particles().size() * 4);
    const glm::ivec2 sheet = glm::max(glm::ivec2(settings.Sheet), glm::ivec2(1));
    for (const ParticleSystem::Particle& particle : particles.Particles()) {
        const glm::vec3 center = place * glm::vec4(particle.Position, 1);
        const float half = particles.SizeOf(particle) * scale / 2;
        const float angle = glm::radians(particle.Rotation);
        glm::vec3 x = (right * std::cos(angle) + up * std::sin(angle)) * half;
        glm::vec3 y = (up * std::cos(angle) - right * std::sin(angle)) * half;
        if (settings.Stretch > 0) {
            const glm::vec3 flight = glm::mat3(place) * particle.Velocity;
            const glm::vec2 seen(glm::dot(flight, right), glm::dot(flight, up));
            const float speed = glm::length(seen);
            if (speed > 1e-4f) {
                const glm::vec3 along = (right * seen.x + up * seen.y) / speed;
                // The quad grows by the way flown in Stretch seconds: with half 0.1, speed 4 and
                // Stretch 0.1, y is 0.3 long. This replaces the particle's own rotation.
                y = along * (half + speed * settings.Stretch / 2);
                x = (right * seen.y - up * seen.x) / speed * half;
            }
        }
        const int pictures = sheet.x * sheet.y;
        const int picture =
            std::min(static_cast<int>(particle.LifePart() * static_cast<float>(pictures)), pictures - 1);
        const glm::vec2 size = 1.f / glm::vec2(sheet);
        // Pictures count from the top left, but v grows upwards: in a 4 by 2 sheet, picture 4 is
        // in column 0 of the lower row, so uv is (0, 0).
        const glm::vec2 uv = glm::vec2(picture % sheet.x, sheet.y - 1 - picture / sheet.x) * size;
        const uint32_t tint = Pack(particles.ColorOf(particle));
        corners.insert(corners.end(), {{center - x - y, uv, {0, 0}, tint},
                                       {center - x + y, uv + glm::vec2(0, size.y), {0, 1}, tint},
                                       {center + x + y, uv + size, {1, 1}, tint},
                                       {center + x - y, uv + glm::vec2(size.x, 0), {1, 0}, tint}});
    }
}

}  // namespace engine
