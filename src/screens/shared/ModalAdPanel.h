#pragma once
#include "gui/elements/GUIElement.h"

namespace engine {
class Label;
}

// Covers the game while a video plays over it.
class ModalAdPanel : public GUIElement {
  public:
    static engine::Ref<ModalAdPanel> Instance;
    engine::Ref<engine::Label> Label{};

    void Show();
    void DoAwake() override;
};
