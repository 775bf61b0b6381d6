/*
 * Finds what rays hit among the colliders that are switched on. A shared list holds them, entered
 * in OnEnabled and left in OnDisabled. Cast takes a world ray into the object's space, where
 * HitLocal knows only the plain shape, and turns the result back into world units. CastRayThrough
 * gathers and sorts these hits, and CastRay picks from them by layer.
 */
#include "engine/scene/Collider.h"

#include "engine/authored/Registry.h"

#include <algorithm>
#include <glm/geometric.hpp>
#include <glm/matrix.hpp>

namespace engine {
namespace {

std::vector<Collider*>& Working() {
    static std::vector<Collider*> colliders;
    return colliders;
}

}  // namespace

void Collider::OnEnabled() { Working().push_back(this); }
void Collider::OnDisabled() { std::erase(Working(), this); }

std::optional<RayHit> Collider::Cast(const Ray& ray, float reach) const {
    if (!IsWorking()) return {};
    const glm::mat4& place = Host().Transform().Matrix();
    // An object scaled to zero along an axis has no inverse matrix, so it cannot be hit.
    if (std::abs(glm::determinant(glm::mat3(place))) < 1e-20f) return {};
    const glm::mat4 back = glm::inverse(place);
    // The length of `way` is the number of local units in one world unit along the ray. On an
    // object scaled by 2 it is 0.5, so a local distance of 3 is 3 / 0.5 = 6 in the world.
    const glm::vec3 way = glm::mat3(back) * ray.Direction;
    const Ray local{back * glm::vec4(ray.Origin, 1), glm::normalize(way)};
    const auto distance = HitLocal(local);
    if (!distance) return {};
    const float inWorld = *distance / glm::length(way);
    if (inWorld > reach) return {};
    return RayHit{ray.At(inWorld), inWorld, Ref<Object>(Host())};
}

std::optional<float> BoxCollider::HitLocal(const Ray& ray) const { return HitBox(ray, Center, Size); }
std::optional<float> SphereCollider::HitLocal(const Ray& ray) const { return HitSphere(ray, Center, Radius); }

std::vector<RayHit> CastRayThrough(const Ray& ray, float reach) {
    std::vector<RayHit> hits;
    for (const Collider* collider : Working())
        if (const auto hit = collider->Cast(ray, reach)) hits.push_back(*hit);
    // Hits at equal distances stay in the order in which their colliders were enabled.
    std::stable_sort(hits.begin(), hits.end(),
                     [](const RayHit& a, const RayHit& b) { return a.Distance < b.Distance; });
    return hits;
}

std::optional<RayHit> CastRay(const Ray& ray, int layer, float reach) {
    for (const RayHit& hit : CastRayThrough(ray, reach))
        if (hit.Target->Layer() == layer) return hit;
    return {};
}

AUTHORED(Collider, Component, Center);
AUTHORED(BoxCollider, Collider, Size);
AUTHORED(SphereCollider, Collider, Radius);

}  // namespace engine
