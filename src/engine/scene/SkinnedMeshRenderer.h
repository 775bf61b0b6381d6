#pragma once
#include "engine/scene/MeshRenderer.h"

namespace engine {

class Model;

// Shows a mesh that bends with its joints. Any mesh made for the same joints can take its place.
class SkinnedMeshRenderer : public MeshRenderer {
  public:
    engine::Bounds Bounds() const override;

    std::shared_ptr<engine::Model> Model{};  // the model that has the skin
    int Skin = 0;
    std::vector<Ref<Object>> Joints{};  // in the order of the skin

  protected:
    Placed Shown() override;

  private:
    void Pose();

    std::shared_ptr<engine::Mesh> _posed{};
    std::vector<glm::mat4> _pose{};
    const engine::Mesh* _posedFrom = nullptr;
};

}  // namespace engine
