#pragma once
#include <glm/vec3.hpp>
#include <optional>

namespace engine {

struct Ray {
    glm::vec3 Origin{0};
    glm::vec3 Direction{0, 0, 1};  // of length 1

    glm::vec3 At(float distance) const { return Origin + Direction * distance; }
};

// The distance along the ray to the point where it enters the shape; none if it misses or starts inside.
std::optional<float> HitBox(const Ray& ray, glm::vec3 center, glm::vec3 size);
std::optional<float> HitSphere(const Ray& ray, glm::vec3 center, float radius);
std::optional<float> HitTriangle(const Ray& ray, glm::vec3 a, glm::vec3 b, glm::vec3 c);  // hits both sides
// Hits the plane through a point, from both sides.
std::optional<float> HitPlane(const Ray& ray, glm::vec3 point, glm::vec3 normal);
// The point where a ray meets the ground, y = 0. The zero vector if the ray misses.
glm::vec3 GroundPoint(const Ray& ray);

}  // namespace engine
