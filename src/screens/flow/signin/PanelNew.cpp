/*
 * Checks the form while the player types, sends it to the server and shows the answer beside the
 * field it concerns. UpdateButton is the one place that sets the reasons and the button, from the
 * four fields, _refused and _isRegistering; code that changes these calls it afterwards, or leaves
 * it to the next OnShow. ClickSubmitNew ends in RegisterSuccess or RegisterFailed.
 */
#include "screens/flow/signin/PanelNew.h"

#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/core/OneOnly.h"
#include "engine/data/Pattern.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"
#include "gui/boxes/LoadingBox.h"
#include "gui/buttons/GUIButton.h"
#include "gui/screens/GUIRoot.h"
#include "gui/screens/InGameMessage.h"
#include "gui/text/Drafts.h"
#include "net/session/VaneNetwork.h"
#include "screens/flow/menu/PanelReady.h"
#include "screens/flow/signin/LastEmail.h"

AUTHORED(PanelNew, GUIScreen, Username, Email, Password, PasswordRepeat, UsernameReason, EmailReason,
         PasswordReason, ButtonCreate, UpdateButton, FieldChanged, ClickSubmitNew);

namespace {

const engine::Pattern Address(R"(^\s*[^\s@]+@([^\s@.]+\.)+[^\s@.]{2,}\s*$)");
constexpr auto NewName = "new account: name", NewEmail = "new account: e-mail";

}  // namespace

engine::Ref<PanelNew> PanelNew::Instance;

void PanelNew::OnAwake() {
    if (engine::BecomeInstance(*this)) UpdateButton();
}

// After a sign-in the typed texts are dropped: the next player must not see them.
void PanelNew::OnStart() {
    VaneNetwork::Instance->SubscribeStatusUpdated.Subscribe(*this, [](ServerStatus status, auto&&...) {
        if (status != ServerStatus::connected) return;
        for (const char* words : {NewName, NewEmail}) Drafts::Forget(words);
    });
}

void PanelNew::UpdateButton() {
    const std::string name = Username->Text(), email = Email->Text(), password = Password->Text(),
                      repeated = PasswordRepeat->Text();
    const bool isEmail = Address.IsIn(email), isRepeated = password == repeated;
    // Looks up the text exactly as typed. If "Ann" was refused, the reason disappears at "Anna"
    // and returns at "Ann", until the next submission clears the map.
    const auto refusal = [this](const std::string& typed) {
        const auto refused = _refused.find(typed);
        return refused == _refused.end() ? "" : refused->second;
    };
    UsernameReason->SetText(refusal(name));
    EmailReason->SetText(email.empty() || isEmail ? refusal(email) : "Not an e-mail address yet");
    PasswordReason->SetText(repeated.empty() || isRepeated ? "" : "The passwords are different");
    // A refused name or address doesn't disable the button, so the player may send it again. Two
    // empty passwords are equal, hence the separate test.
    const bool isComplete = !name.empty() && isEmail && !password.empty() && isRepeated;
    ButtonCreate->SetEnabled(isComplete && !_isRegistering, false);
}

void PanelNew::FieldChanged() {
    GUIRoot::Instance->ErrorMessage->Hide();  // the player may be correcting the error that it shows
    UpdateButton();
}

void PanelNew::OnShow(bool) {
    Drafts::Show(*Username, NewName);
    Drafts::Show(*Email, NewEmail);
    // Passwords are emptied on each show and, unlike name and address, aren't handed to Drafts.
    for (engine::TextInput* field : {Password.Get(), PasswordRepeat.Get()}) field->SetText("");
    UpdateButton();
}

void PanelNew::ClickSubmitNew() {
    // Set before UpdateButton, which then disables the button against a second submission.
    _isRegistering = true;
    GUIRoot::Instance->ErrorMessage->Hide();
    _refused.clear();
    UpdateButton();
    // The box keeps the player from leaving until the server has answered.
    const auto uncover = LoadingBox::Instance->Show("Creating your account...");
    VaneNetwork::Instance->StartRegisterNew(
        Email->Text(), Username->Text(), Password->Text(),
        [self = engine::Ref(*this), uncover](VanePackage&) {
            // The box is removed before the test of self, so it goes away even if this panel no
            // longer exists.
            uncover();
            if (self) self->RegisterSuccess();
        },
        [self = engine::Ref(*this), uncover](VanePackage& package) {
            uncover();
            if (self) self->RegisterFailed(package);
        });
}

void PanelNew::RegisterSuccess() {
    engine::LogInfo("REGISTER SUCCES");
    LastEmail::Save(Email->Text());
    _isRegistering = false;
    PanelReady::Instance->Show();
}

void PanelNew::RegisterFailed(const VanePackage& package) {
    _isRegistering = false;
    const std::string reason =
        package.ErrorText.empty() ? "The game server has refused this account." : package.ErrorText;
    // The texts are read again here as keys, so the fields must still hold what was sent. Other
    // errors belong to no field and go to the common message.
    if (package.ErrorCode == "NAME")
        _refused[Username->Text()] = reason;
    else if (package.ErrorCode == "EMAIL")
        _refused[Email->Text()] = reason;
    else
        GUIRoot::Instance->ErrorMessage->Show(reason, 1);
    UpdateButton();
    engine::LogInfo("REGISTER FAILED");
}
