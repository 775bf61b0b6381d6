#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

namespace engine {
class CanvasGroup;
}

// Fades a widget that stands over all screens together with the 3D scene, so that it is never alone on black.
class FadesWithScene : public engine::Component {
  public:
    void OnCreated() override;
    void OnLateFrame() override;

  private:
    engine::Ref<engine::CanvasGroup> _group{};
};
