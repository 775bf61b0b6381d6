#pragma once
#include "gui/boxes/FadingBox.h"

#include <memory>

namespace engine {
class Label;
class TextInput;
}  // namespace engine
class GUIButton;
class ServerUser;

// Writes a letter to another player. An unsent text is kept as a draft for its recipient.
class ModalUserMessageBox : public FadingBox {
  public:
    static engine::Ref<ModalUserMessageBox> Instance;
    engine::Ref<engine::Label> LabelTo{};
    engine::Ref<engine::TextInput> InputText{};
    engine::Ref<GUIButton> ButtonOK{};

    void ShowPrepareMessageToUser(const std::shared_ptr<ServerUser>& user);
    void ClickOK();
    void ClickCancel();  // does nothing while the letter is being sent
    void OnBack() override { ClickCancel(); }

    void DoAwake() override { Wake(*this); }
    void OnHide() override { HideAtOnce(); }

  private:
    void SetSending(bool sending);
    bool Shows(int32_t recipient, const std::string& text) const;
    void Sent();

    std::shared_ptr<ServerUser> _recipient{};
};
