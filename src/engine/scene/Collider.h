#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/render/Ray.h"

#include <optional>
#include <vector>

namespace engine {

class Collider;

struct RayHit {
    glm::vec3 Point{0};
    float Distance = 0;
    Ref<Object> Target{};
};

// A shape that rays can hit. It works without a screen, and moves at once with its object.
class Collider : public Component {
  public:
    static constexpr float Reach = 100;

    // The point where a ray enters this collider. None if it misses, or while the collider is off.
    std::optional<RayHit> Cast(const Ray& ray, float reach = Reach) const;

    void OnEnabled() override;
    void OnDisabled() override;

    glm::vec3 Center{0};  // relative to the object

  protected:
    virtual std::optional<float> HitLocal(const Ray& ray) const = 0;
};

// A box along the axes of its object.
class BoxCollider : public Collider {
  public:
    glm::vec3 Size{1};

  protected:
    std::optional<float> HitLocal(const Ray& ray) const override;
};

class SphereCollider : public Collider {
  public:
    float Radius = 0.5f;

  protected:
    std::optional<float> HitLocal(const Ray& ray) const override;
};

// The nearest hit on a working collider of this layer.
std::optional<RayHit> CastRay(const Ray& ray, int layer, float reach = Collider::Reach);
// The hits on working colliders of all layers, the nearest first.
std::vector<RayHit> CastRayThrough(const Ray& ray, float reach = Collider::Reach);

}  // namespace engine
