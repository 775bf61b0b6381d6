#pragma once
#include "gui/screens/GUIScreen.h"

#include <map>
#include <string>

class GUIButton;
class VanePackage;
namespace engine {
class Label;
class TextInput;
}  // namespace engine

// Makes a new account with an e-mail address.
class PanelNew : public GUIScreen {
  public:
    static engine::Ref<PanelNew> Instance;
    engine::Ref<engine::TextInput> Username{}, Email{}, Password{}, PasswordRepeat{};
    // tell why a name, an address or a password can't be used
    engine::Ref<engine::Label> UsernameReason{}, EmailReason{}, PasswordReason{};
    engine::Ref<GUIButton> ButtonCreate{};

    void UpdateButton();
    void FieldChanged();
    void ClickSubmitNew();

    void OnAwake() override;
    void OnStart() override;
    void OnShow(bool wasVisible) override;

  private:
    void RegisterSuccess();
    void RegisterFailed(const VanePackage& package);
    bool _isRegistering = false;
    std::map<std::string, std::string> _refused{};  // refused names and addresses, with the server's reasons
};
