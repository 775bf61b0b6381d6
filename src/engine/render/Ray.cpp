/*
 * Finds where a ray meets simple shapes, as a distance that Ray::At turns into a point. The
 * functions keep no state. Directions need length 1, or the results are no true distances and
 * HitSphere's formula fails.
 */
#include "engine/render/Ray.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>

namespace engine {

// Narrows the stretch of the ray that lies between each pair of opposite faces. From z = -5
// towards +z, a box of size 2 at the origin is entered at 4 and left at 6.
std::optional<float> HitBox(const Ray& ray, glm::vec3 center, glm::vec3 size) {
    float enter = -INFINITY, leave = INFINITY;
    for (int i = 0; i < 3; ++i) {
        const float from = center[i] - size[i] / 2 - ray.Origin[i];
        const float to = center[i] + size[i] / 2 - ray.Origin[i];
        // Parallel to these faces, the ray misses if it starts outside them; otherwise they set no
        // limit. Dividing here could give 0 / 0.
        if (std::abs(ray.Direction[i]) < 1e-12f) {
            if (from > 0 || to < 0) return {};
            continue;
        }
        const float a = from / ray.Direction[i], b = to / ray.Direction[i];
        enter = std::max(enter, std::min(a, b));
        leave = std::min(leave, std::max(a, b));
    }
    if (enter > leave || enter < 0) return {};
    return enter;
}

std::optional<float> HitSphere(const Ray& ray, glm::vec3 center, float radius) {
    const glm::vec3 toCenter = center - ray.Origin;
    // The ray comes closest to the centre at `along`. With radius 1 and the centre 5 straight
    // ahead, rest is 1 and the hit is at 4.
    const float along = glm::dot(toCenter, ray.Direction);
    const float rest = radius * radius - (glm::dot(toCenter, toCenter) - along * along);
    if (rest < 0) return {};
    const float enter = along - std::sqrt(rest);
    if (enter < 0) return {};
    return enter;
}

std::optional<float> HitTriangle(const Ray& ray, glm::vec3 a, glm::vec3 b, glm::vec3 c) {
    const glm::vec3 ab = b - a, ac = c - a, across = glm::cross(ray.Direction, ac);
    const float volume = glm::dot(ab, across);
    // The ray is parallel to the triangle, or the triangle has no area.
    if (std::abs(volume) < 1e-12f) return {};
    const glm::vec3 from = ray.Origin - a, turned = glm::cross(from, ab);
    // u and v are the weights of b and c at the hit point; inside, neither is negative and their
    // sum is at most 1.
    const float u = glm::dot(from, across) / volume, v = glm::dot(ray.Direction, turned) / volume;
    const float distance = glm::dot(ac, turned) / volume;
    if (u < 0 || v < 0 || u + v > 1 || distance < 0) return {};
    return distance;
}

std::optional<float> HitPlane(const Ray& ray, glm::vec3 point, glm::vec3 normal) {
    const float slope = glm::dot(ray.Direction, normal);
    if (std::abs(slope) < 1e-9f) return {};
    const float distance = glm::dot(point - ray.Origin, normal) / slope;
    if (distance < 0) return {};
    return distance;
}

glm::vec3 GroundPoint(const Ray& ray) {
    // A miss looks the same as a hit at the origin; call HitPlane to tell them apart.
    const auto distance = HitPlane(ray, {0, 0, 0}, {0, 1, 0});
    return distance ? ray.At(*distance) : glm::vec3(0);
}

}  // namespace engine
