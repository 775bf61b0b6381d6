#include "screens/social/people/ModalUserMessageBox.h"

#include "engine/authored/Registry.h"
#include "engine/data/Unicode.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"
#include "foundation/text/Util.h"
#include "gui/buttons/GUIButton.h"
#include "gui/screens/GUIRoot.h"
#include "gui/screens/InGameMessage.h"
#include "gui/text/Drafts.h"
#include "net/messages/MessageNetwork.h"
#include "screens/social/chat/ShownMessage.h"
#include "state/player/ServerUser.h"

AUTHORED(ModalUserMessageBox, GUIElement, LabelTo, InputText, ButtonOK, ClickOK, ClickCancel);

engine::Ref<ModalUserMessageBox> ModalUserMessageBox::Instance;

namespace {

constexpr size_t ShortestText = 2;  // characters
constexpr int LongestText = 300;
constexpr auto NotSent = "Error sending message.";

std::string Letter(int32_t recipient) { return "letter to " + std::to_string(recipient); }

InGameMessage& Toast() { return *GUIRoot::Instance->ErrorMessage; }

}  // namespace

void ModalUserMessageBox::ShowPrepareMessageToUser(const std::shared_ptr<ServerUser>& user) {
    if (IsHeld()) return;  // the box is still sending another letter
    Toast().Hide();
    _recipient = user;
    InputText->CharacterLimit = LongestText;
    Drafts::Show(*InputText, Letter(user->UserID));
    LabelTo->SetText("TO: " + ShownName(user->Name));
    SetSending(false);
    FadeIn();
}

void ModalUserMessageBox::SetSending(bool sending) {
    Hold(sending);
    ButtonOK->SetInteractable(!sending);
    InputText->SetInteractable(!sending);
}

void ModalUserMessageBox::ClickOK() {
    if (IsHeld() || !_recipient) return;
    const std::string text = InputText->Text();
    if (engine::TextLength(text) < ShortestText) return Toast().Show("Message too short.", 1);
    if (InputText->Length() > LongestText) return Toast().Show("Message too long.", 1);
    const engine::Ref self(*this);
    const bool sent = MessageNetwork::Instance->SendMessage(
        _recipient->UserID, text,
        [self, recipient = _recipient->UserID, text](VanePackage&) {
            Drafts::Forget(Letter(recipient));
            if (self && self->Shows(recipient, text)) self->Sent();
        },
        [self, recipient = _recipient->UserID, text](VanePackage& package) {
            if (!self || !self->Shows(recipient, text)) return;
            Toast().Show(package.ErrorText.empty() ? NotSent : Util::Foreign(package.ErrorText), 1);
            self->SetSending(false);
        });
    if (!sent) return Toast().Show(NotSent, 1);
    SetSending(true);
}

// Whether the box still shows the letter that was sent: the player may have begun another one.
bool ModalUserMessageBox::Shows(int32_t recipient, const std::string& text) const {
    return _recipient && _recipient->UserID == recipient && InputText->Text() == text;
}

void ModalUserMessageBox::Sent() {
    _recipient = nullptr;
    SetSending(false);
    Toast().Hide();
    Hide();
}

void ModalUserMessageBox::ClickCancel() {
    if (IsHeld()) return;
    Toast().Hide();
    Hide();
}
