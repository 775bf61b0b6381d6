#pragma once
#include "gui/screens/GUIScreen.h"

namespace engine {
class TextInput;
}

// An older login form; its button does nothing.
class PanelExisting : public GUIScreen {
  public:
    engine::Ref<engine::TextInput> Email{}, Password{};
    void ClickLogin() {}
    void OnShow(bool wasVisible) override;
};
