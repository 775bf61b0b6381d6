#pragma once
#include "engine/scene/Renderer.h"

namespace engine {

// Shows a mesh where its object is.
class MeshRenderer : public Renderer {
  public:
    engine::Bounds Bounds() const override;

    std::shared_ptr<engine::Mesh> Mesh{};
    engine::Color Color{};  // times the colours of the material
    bool Shadow = true;     // throws one on the ground

  protected:
    void Show(DrawList& list) override;
    void Add(DrawList& list, const engine::Mesh& mesh, const glm::mat4& place);
};

}  // namespace engine
