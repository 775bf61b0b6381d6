#pragma once
#include "engine/render/Ray.h"
#include "engine/scene/Renderer.h"

#include <optional>

namespace engine {

// Shows a mesh where its object is.
class MeshRenderer : public Renderer {
  public:
    engine::Bounds Bounds() const override;
    // The distance along a ray to the mesh as it is drawn. None if the ray misses the mesh or starts within
    // the box around it, or if this component is switched off.
    std::optional<float> Cast(const Ray& ray);

    std::shared_ptr<engine::Mesh> Mesh{};
    engine::Color Color{};  // multiplied with the colours of the material
    bool Shadow = true;     // throws a shadow on the ground, unless it is transparent

  protected:
    struct Placed {
        const engine::Mesh* Mesh = nullptr;
        glm::mat4 Place{1};
    };
    virtual Placed Shown();  // the mesh and its place, as drawn now
    void Show(DrawList& list) final;

  private:
    void Add(DrawList& list, const engine::Mesh& mesh, const glm::mat4& place);
};

}  // namespace engine
