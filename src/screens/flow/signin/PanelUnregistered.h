/*
 * Declares a form whose state is its two texts and two flags; the login button is derived from
 * them.
 */
#pragma once
#include "gui/screens/GUIScreen.h"

class GUIButton;
class UIFader;
class VanePackage;
namespace engine {
class TextInput;
}

// The login with e-mail and password.
class PanelUnregistered : public GUIScreen {
  public:
    static engine::Ref<PanelUnregistered> Instance;
    engine::Ref<engine::TextInput> Email{}, Password{};
    engine::Ref<GUIButton> ButtonLogin{};
    engine::Ref<UIFader> PanelNotLoggedIn{};

    void UpdateLoginButton();
    void ClickLogin();
    void ClickNewAccount();

    void OnAwake() override;
    void OnStart() override { UpdateLoginButton(); }
    void OnShow(bool wasVisible) override;

  private:
    void LoginSuccess();
    void LoginFailed(const VanePackage& package);
    void Warn();
    // The first is set from the click until the server's answer and locks the button; the second
    // stays set for the life of this object.
    bool _isLoggingIn = false, _hasWarned = false;
};
