#include "screens/flow/signin/PanelNew.h"

#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/core/OneOnly.h"
#include "engine/ui/TextInput.h"
#include "gui/boxes/LoadingBox.h"
#include "gui/buttons/GUIButton.h"
#include "gui/screens/GUIRoot.h"
#include "gui/screens/InGameMessage.h"
#include "net/session/VaneNetwork.h"
#include "screens/flow/menu/PanelReady.h"
#include "screens/flow/signin/LastEmail.h"

AUTHORED(PanelNew, GUIScreen, Username, Email, Password, PasswordRepeat, ButtonCreate, UpdateButton,
         ClickSubmitNew);

engine::Ref<PanelNew> PanelNew::Instance;

void PanelNew::OnAwake() {
    if (engine::BecomeInstance(*this)) UpdateButton();
}

void PanelNew::UpdateButton() {
    const bool complete = !Username->Text().empty() && !Email->Text().empty() && !Password->Text().empty() &&
                          Password->Text() == PasswordRepeat->Text();
    ButtonCreate->SetEnabled(complete && !_isRegistering, false);
}

void PanelNew::OnShow(bool) {
    for (engine::TextInput* field : {Username.Get(), Email.Get(), Password.Get(), PasswordRepeat.Get()})
        field->SetText("");
    UpdateButton();
}

void PanelNew::ClickSubmitNew() {
    _isRegistering = true;
    GUIRoot::Instance->ErrorMessage->Hide();
    UpdateButton();
    // Nobody leaves for another account before the server has answered.
    LoadingBox::Instance->Show("Creating your account...", true);
    VaneNetwork::Instance->StartRegisterNew(
        Email->Text(), Username->Text(), Password->Text(),
        [self = engine::Ref(*this)](VanePackage&) {
            if (self) self->RegisterSuccess();
        },
        [self = engine::Ref(*this)](VanePackage& package) {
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
    UpdateButton();
    GUIRoot::Instance->ErrorMessage->Show(package.ErrorText, 1);
    engine::LogInfo("REGISTER FAILED");
}
