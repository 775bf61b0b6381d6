#pragma once
#include "gui/elements/GUIElement.h"
#include "gui/elements/IGUIModalScreen.h"

#include <string>

namespace engine {
class Label;
}

// Covers everything while the player has to wait. Whoever showed it hides it.
class LoadingBox : public GUIElement, public IGUIModalScreen {
  public:
    static engine::Ref<LoadingBox> Instance;
    engine::Ref<engine::Label> TextLabel{};
    bool AutoHide = true;  // any request that ends may hide it

    void Show(const std::string& title, bool autoHide);
    void OnSubmit() override {}
    void OnBack() override;
    void OnHide() override;
    void DoAwake() override;
};
