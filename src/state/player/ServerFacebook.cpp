/*
 * Signs the player in to Facebook and passes the access token on to the game server, which answers
 * with the number of his friends. Login leads to SendRefreshToServer, at once if he is signed in
 * already, otherwise from the callback of the sign-in. The answers end in RefreshStatus, which
 * sets the button and the label anew.
 */
#include "state/player/ServerFacebook.h"

#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/device/Reporting.h"
#include "engine/ui/Label.h"
#include "net/boxes/NetBoxes.h"
#include "net/session/VaneNetwork.h"

AUTHORED(ServerFacebook, Component, StatusLabel, LoginButton, Login);

void ServerFacebook::OnCreated() {
    engine::Reporting::Social().Initialise({});
    engine::LogInfo("Init Completed");
}

bool ServerFacebook::IsLoggedIn() { return engine::Reporting::Social().IsSignedIn(); }

void ServerFacebook::Login() {
    if (IsLoggedIn()) {
        engine::LogInfo("Already Logged in");
        SendRefreshToServer();
        return;
    }
    // The answer comes later, when this component may be gone, so the callback holds a Ref and
    // tests it before use.
    engine::Reporting::Social().SignIn([self = engine::Ref(*this)](bool signedIn, const std::string& error) {
        if (!self) return;
        if (signedIn) {
            self->SendRefreshToServer();
            self->RefreshStatus();
            return;
        }
        engine::LogWarning("Failed to log in!!!");
        // Without an error text the failure is only logged and no message box opens.
        if (!error.empty()) ShowError("Facebook login failed.", error);
    });
}

void ServerFacebook::SendRefreshToServer() {
    const std::string token = engine::Reporting::Social().AccessToken();
    if (!IsLoggedIn()) return engine::LogInfo("Not logged in to FB");
    // Two sessions are needed, the one with Facebook and the one with the game; if either is
    // missing, nothing is sent.
    if (!VaneNetwork::Instance || !VaneNetwork::Instance->IsLoggedIn())
        return engine::LogInfo("Not logged in to game");
    if (token.empty()) return engine::LogInfo("No access token available");

    const PackagePointer package = VanePackage::Make("play", OrderKind::Question);
    package->AddValue("a", "profile");
    package->AddValue("type", "fb");
    package->AddValue("do", "friendsCount");
    package->AddValue("token", token);
    package->CallbackSuccess = [self = engine::Ref(*this)](VanePackage& reply) {
        if (!self) return;
        // A reply without "friendsFB" leaves FriendsCount as it was.
        if (const engine::Json friends = reply.ResponseJSON["friendsFB"]; friends.IsPresent()) {
            self->FriendsCount = friends["count"].Int();
            engine::LogInfo("FB Refresh Friends: " + std::to_string(self->FriendsCount));
        }
        self->RefreshStatus();
    };
    package->CallbackError = [self = engine::Ref(*this)](VanePackage& reply) {
        // ShowError is static, so the player reads of the failure even if the component is gone by
        // now.
        ShowError("Facebook autorization failed.", "ER-" + reply.ErrorCode + ": " + reply.ErrorText);
        if (self) self->RefreshStatus();
    };
    VaneNetwork::Instance->SessionSend(package);
}

void ServerFacebook::ShowError(const std::string& text, const std::string& reason) {
    NetBoxes::Message message;
    message.Title = "Error";
    message.Text = text + "\n" + NetBoxes::InRed(reason);
    NetBoxes::Instance().ShowMessage(message);
}

void ServerFacebook::RefreshStatus() {
    if (LoginButton) LoginButton->SetActive(engine::Reporting::Social().Exists());
    if (StatusLabel) StatusLabel->SetText(IsLoggedIn() ? "Connected" : "Connect to Facebook");
}
