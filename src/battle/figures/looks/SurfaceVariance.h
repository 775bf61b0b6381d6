#pragma once
#include "battle/figures/looks/ListVariance.h"

namespace engine {
class Renderer;
}

// Changes what covers some parts of a model.
class SurfaceVariance : public ListVariance {
  public:
    std::vector<engine::Ref<engine::Renderer>> Renderers{};  // empty: the renderer of this object

  protected:
    std::vector<engine::Renderer*> Surfaces() const;
};
