#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

namespace engine {
class CanvasGroup;
}

// What stands over all screens goes and comes with the 3D scene, so that nothing is left alone on black.
class FadesWithScene : public engine::Component {
  public:
    void OnCreated() override;
    void OnLateFrame() override;

  private:
    engine::Ref<engine::CanvasGroup> _group{};
};
