#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

namespace engine {
class CanvasGroup;
}

// Fades its widget whenever the 3D scene fades. Otherwise a widget that stands over all screens would be
// alone on black.
class FadesWithScene : public engine::Component {
  public:
    void OnCreated() override;
    void OnLateFrame() override;

  private:
    engine::Ref<engine::CanvasGroup> _group{};
};
