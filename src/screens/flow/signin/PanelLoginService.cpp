#include "screens/flow/signin/PanelLoginService.h"

#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/ui/Label.h"
#include "foundation/text/Util.h"
#include "gui/buttons/GUIButton.h"
#include "screens/flow/menu/PanelReady.h"

AUTHORED(PanelLoginService, GUIScreen, ButtonRetry, LabelMain, LabelMessage, LabelRetryMessage,
         LabelRetryBigServiceMessage, LabelRetryLocalServiceMessage, PanelLoading, PanelRetry, ClickRetry,
         ClickLocalService);

void PanelLoginService::OnStart() {
    VaneNetwork::Instance->SubscribeServiceConnectionUpdated.Subscribe(
        *this,
        [this](VaneNetwork::ServiceTypes service, bool success, const std::string& status,
               const std::string& code, const std::string& message, bool) {
            ServiceConnectionHandler(service, success, status, code, message);
        });
    SetChoices();
}

void PanelLoginService::SetChoices() {
    LabelRetryBigServiceMessage->SetText("Try again to log in with Google Play.");
    LabelRetryLocalServiceMessage->SetText(
        "Continue without Google Play.\nYour account will only be available from this device.");
}

void PanelLoginService::OnShow(bool) {
    ShowWaiting(true);
    if (ButtonRetry) ButtonRetry->Host().SetActive(false);
    LabelMain->SetText("");
    LabelMessage->SetText("");
    VaneNetwork::Instance->SubscribeStatusUpdated.Subscribe(
        *this, [this](ServerStatus status, auto&&...) { StatusUpdatedHandler(status); });
    ConnectToService();
}

void PanelLoginService::ConnectToService() { VaneNetwork::Instance->StartRegisterToService(); }

void PanelLoginService::ShowWaiting(bool waiting) {
    PanelLoading->SetActive(waiting);
    PanelRetry->SetActive(!waiting);
}

void PanelLoginService::ClickRetry() {
    ShowWaiting(true);
    ConnectToService();
}

void PanelLoginService::ClickLocalService() {
    ShowWaiting(true);
    VaneNetwork::Instance->GooglePlay_LoginByDevice();
}

void PanelLoginService::ServiceConnectionHandler(VaneNetwork::ServiceTypes service, bool success,
                                                 const std::string& mainStatus, const std::string& code,
                                                 const std::string& message) {
    LabelMain->SetText(mainStatus);
    if (success) return;
    ShowWaiting(false);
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
    PanelReady::Instance->Show();
}
