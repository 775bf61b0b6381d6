/*
 * Logs in an existing account by e-mail and password. OnShow fills in the address last used on
 * this server, and ClickLogin sends the form and ends in LoginSuccess or LoginFailed. The button
 * depends on both texts and on _isLoggingIn, so UpdateLoginButton has to run after a change to
 * them, unless the next OnShow does it.
 */
#include "screens/flow/signin/PanelUnregistered.h"

#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/core/OneOnly.h"
#include "engine/ui/TextInput.h"
#include "gui/boxes/LoadingBox.h"
#include "gui/boxes/MessageBox.h"
#include "gui/buttons/GUIButton.h"
#include "gui/elements/UIFader.h"
#include "gui/screens/GUIRoot.h"
#include "gui/screens/InGameMessage.h"
#include "net/session/VaneNetwork.h"
#include "screens/flow/menu/PanelReady.h"
#include "screens/flow/signin/LastEmail.h"
#include "screens/flow/signin/PanelNew.h"

#include <utility>

AUTHORED(PanelUnregistered, GUIScreen, Email, Password, ButtonLogin, PanelNotLoggedIn, UpdateLoginButton,
         ClickLogin, ClickNewAccount);

engine::Ref<PanelUnregistered> PanelUnregistered::Instance;

void PanelUnregistered::OnAwake() { engine::BecomeInstance(*this); }

void PanelUnregistered::UpdateLoginButton() {
    ButtonLogin->SetEnabled(!Email->Text().empty() && !Password->Text().empty() && !_isLoggingIn, false);
}

void PanelUnregistered::OnShow(bool) {
    engine::LogInfo("LAST USERNAME: " + LastEmail::Key());
    Email->SetText(LastEmail::Load());
    Password->SetText("");
    UpdateLoginButton();
    // With a known address the password is all that is missing, so the cursor goes there.
    if (!Email->Text().empty()) Password->Focus();
    // Warns a player whose account only this device knows, but only the first time. A player without a name
    // has nothing to lose yet.
    const VaneNetwork& network = *VaneNetwork::Instance;
    const bool isPlayerOfDevice = network.SignedInBy == SignInKind::device && !network.Username.empty();
    // The exchange runs only if the first test holds. A visit without a name therefore doesn't use
    // up the warning, which still comes once the player has one.
    if (isPlayerOfDevice && !std::exchange(_hasWarned, true)) Warn();
}

void PanelUnregistered::Warn() {
    MessageBox::Instance->Show("Another Account?",
                               VaneNetwork::Instance->ShownName() +
                                   " is saved on this device only. If you sign in with another account now, "
                                   "you can come back later: "
                                   "log out and tap \"Continue\".",
                               true, {}, [self = engine::Ref(*this)] {
                                   if (self) self->ClickBack();
                               });
}

void PanelUnregistered::ClickLogin() {
    // Must precede UpdateLoginButton, which disables the button while the flag is set.
    _isLoggingIn = true;
    GUIRoot::Instance->ErrorMessage->Hide();
    UpdateLoginButton();
    // The box keeps the player from leaving until the server has answered.
    const auto uncover = LoadingBox::Instance->Show("Logging in...");
    VaneNetwork::Instance->StartRegisterExisting(
        Email->Text(), Password->Text(),
        [self = engine::Ref(*this), uncover](VanePackage&) {
            // Comes before the test of self, because the box has to disappear even if the panel is
            // gone.
            uncover();
            if (self) self->LoginSuccess();
        },
        [self = engine::Ref(*this), uncover](VanePackage& package) {
            uncover();
            if (self) self->LoginFailed(package);
        });
}

void PanelUnregistered::ClickNewAccount() { PanelNew::Instance->Show(); }

void PanelUnregistered::LoginSuccess() {
    engine::LogInfo("LOGIN SUCCES");
    // Stored after a successful login, so a mistyped address doesn't replace the one that worked.
    LastEmail::Save(Email->Text());
    _isLoggingIn = false;
    PanelReady::Instance->Show();
}

void PanelUnregistered::LoginFailed(const VanePackage& package) {
    _isLoggingIn = false;
    // Both fields keep their texts, so the button is enabled again and the player can correct
    // them.
    UpdateLoginButton();
    const bool hasReason = !package.ErrorText.empty();
    GUIRoot::Instance->ErrorMessage->Show(
        "Login Failed: " + (hasReason ? package.ErrorText : "The game server refused the login."), 1);
    engine::LogInfo("LOGIN FAILED");
}
