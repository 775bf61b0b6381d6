/*
 * Declares a modal panel that ignores the player: submit and back do nothing, and HearsBack is
 * false, so neither of them closes it.
 */
#pragma once
#include "gui/elements/GUIElement.h"
#include "gui/elements/IGUIModalScreen.h"

namespace engine {
class Label;
}

// Covers the game while an advertising video plays.
class ModalAdPanel : public GUIElement, public IGUIModalScreen {
  public:
    static engine::Ref<ModalAdPanel> Instance;
    engine::Ref<engine::Label> Label{};

    void Show();
    void OnSubmit() override {}
    void OnBack() override {}
    bool HearsBack() const override { return false; }
    void DoAwake() override;
};
