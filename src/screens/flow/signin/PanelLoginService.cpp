#include "screens/flow/signin/PanelLoginService.h"

#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/device/SignIn.h"
#include "engine/ui/Label.h"
#include "foundation/text/Util.h"
#include "gui/buttons/GUIButton.h"
#include "net/reporting/ErrorReporter.h"
#include "screens/flow/menu/PanelReady.h"
#include "screens/flow/signin/PanelUnregistered.h"

AUTHORED(PanelLoginService, GUIScreen, ButtonRetry, LabelMain, LabelMessage, LabelRetryMessage,
         LabelRetryBigServiceMessage, LabelRetryLocalServiceMessage, PanelLoading, PanelRetry, PanelPlatform,
         ClickRetry, ClickLocalService);

namespace {

bool HasPlatform() { return engine::SignInService::Instance().Exists(); }

void Log(const std::string& action, const ErrorReporter::LogValues& values = {}) {
    ErrorReporter::SendLogAction("loginGPlay", action, values);
}

}  // namespace

void PanelLoginService::OnStart() {
    VaneNetwork::Instance->SubscribeServiceConnectionUpdated.Subscribe(
        *this, [this](VaneNetwork::ServiceTypes service, bool success, const std::string& status,
                      const std::string& code, const std::string& message,
                      bool) { ServiceConnectionHandler(service, success, status, code, message); });
    SetChoices();
}

void PanelLoginService::SetChoices() {
    LabelRetryBigServiceMessage->SetText("Try again to log in with Google Play.");
    LabelRetryLocalServiceMessage->SetText(
        std::string(HasPlatform() ? "Continue without Google Play.\n" : "") +
        "Your account will only be available from this device.");
    PanelPlatform->SetActive(HasPlatform());
}

void PanelLoginService::OnShow(bool) {
    Log("show");
    ShowWaiting(true);
    if (ButtonRetry) ButtonRetry->Host().SetActive(false);
    LabelMain->SetText("");
    LabelMessage->SetText("");
    VaneNetwork::Instance->SubscribeStatusUpdated.Subscribe(
        *this, [this](ServerStatus status, auto&&...) { StatusUpdatedHandler(status); });
    if (_choosesHimself)
        LetChoose();
    else
        ConnectToService();
}

void PanelLoginService::ConnectToService() {
    VaneNetwork::Instance->StartRegisterToService();
    if (VaneNetwork::Instance->Status() != ServerStatus::disconnected) return;
    _choosesHimself = true;  // once he comes back from there
    PanelUnregistered::Instance->Show();
}

void PanelLoginService::LetChoose() {
    _choosesHimself = true;
    ShowWaiting(false);
    LabelRetryMessage->SetText("Choose how you want to sign in.");
    SetChoices();
}

void PanelLoginService::ShowWaiting(bool waiting) {
    PanelLoading->SetActive(waiting);
    PanelRetry->SetActive(!waiting);
}

void PanelLoginService::ClickRetry() {
    Log("retry");
    ShowWaiting(true);
    ConnectToService();
}

void PanelLoginService::ClickLocalService() {
    Log("useLocal");
    ShowWaiting(true);
    VaneNetwork::Instance->GooglePlay_LoginByDevice();
}

void PanelLoginService::ServiceConnectionHandler(VaneNetwork::ServiceTypes service, bool success,
                                                 const std::string& mainStatus, const std::string& code,
                                                 const std::string& message) {
    LabelMain->SetText(mainStatus);
    if (success) return;
    if (mainStatus.empty()) {  // nothing has failed: he has left the question for his name
        LetChoose();
        return;
    }
    ShowWaiting(false);
    Log("error", {{"err", code}, {"msg", message}});
    const bool platform = service == VaneNetwork::ServiceTypes::Provider;
    LabelRetryMessage->SetText(std::string("There was a problem authenticating with the ") +
                               (platform ? "Google Play Games Service" : "Game Server") +
                               ":\n<color=#FF9900>" + code + ": " +
                               (platform ? Util::Foreign(message) : message));
    SetChoices();
}

void PanelLoginService::StatusUpdatedHandler(ServerStatus status) {
    if (!IsVisible()) return;
    engine::LogInfo("LOGIN SERVICE SCREEN: " + engine::EnumName(status));
    if (status == ServerStatus::connected) StartRoutine(GoToMainScreen());
}

engine::Routine PanelLoginService::GoToMainScreen() {
    co_await engine::Seconds(2);
    // The server may have ended the session since, and he may have gone somewhere else.
    if (VaneNetwork::Instance->Status() != ServerStatus::connected || !IsActive()) co_return;
    PanelReady::Instance->Show();
}
