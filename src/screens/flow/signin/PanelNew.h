#pragma once
#include "gui/screens/GUIScreen.h"

class GUIButton;
class VanePackage;
namespace engine {
class TextInput;
}

// Makes a new account with an e-mail address.
class PanelNew : public GUIScreen {
  public:
    static engine::Ref<PanelNew> Instance;
    engine::Ref<engine::TextInput> Username{}, Email{}, Password{}, PasswordRepeat{};
    engine::Ref<GUIButton> ButtonCreate{};

    void UpdateButton();
    void ClickSubmitNew();

    void OnAwake() override;
    void OnShow(bool wasVisible) override;

  private:
    void RegisterSuccess();
    void RegisterFailed(const VanePackage& package);
    bool _isRegistering = false;
};
