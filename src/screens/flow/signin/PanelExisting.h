#pragma once
#include "gui/screens/GUIScreen.h"

namespace engine {
class TextInput;
}

// An older form of the login, without an action.
class PanelExisting : public GUIScreen {
  public:
    engine::Ref<engine::TextInput> Email{}, Password{};
    void ClickLogin() {}
    void OnShow(bool wasVisible) override;
};
