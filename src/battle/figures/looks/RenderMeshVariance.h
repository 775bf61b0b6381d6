#pragma once
#include "battle/figures/looks/ListVariance.h"

#include <memory>

namespace engine {
class Mesh;
class SkinnedMeshRenderer;
}  // namespace engine

// Gives a model that bends with its joints one of several shapes.
// No asset uses it yet.
class RenderMeshVariance : public ListVariance {
  public:
    std::vector<std::shared_ptr<engine::Mesh>> Meshes{};
    engine::Ref<engine::SkinnedMeshRenderer> Renderer{};

    void Select(const XXHash& hash) override;

  protected:
    std::vector<std::string> Names() const override;
};
