#pragma once
#include "engine/core/Object.h"
#include "gui/screens/GUIScreen.h"
#include "net/session/VaneNetwork.h"

#include <functional>
#include <string>
#include <vector>

class GUIButton;
namespace engine {
class Label;
}

// Signs in with the account of the device's platform. If that fails, or there is no platform, the player can
// use an account that only this device knows.
class PanelLoginService : public GUIScreen {
  public:
    engine::Ref<GUIButton> ButtonRetry{};
    engine::Ref<engine::Label> LabelMain{}, LabelMessage{}, LabelRetryMessage{};
    engine::Ref<engine::Label> LabelRetryBigServiceMessage{}, LabelRetryLocalServiceMessage{};
    engine::Ref<engine::Object> PanelLoading{}, PanelRetry{};
    engine::Ref<engine::Object> PanelPlatform{};  // the platform's half of the retry panel

    void ClickRetry();
    void ClickLocalService();

    void OnStart() override;
    void OnShow(bool wasVisible) override;

  private:
    void ConnectToService();
    void GoOnByDevice();
    void Offer(std::vector<size_t> places);  // asks for each of these device logins whether to use it
    void Connect(const std::function<void(ServiceSignIn&)>& byDevice);
    void Ask(const std::string& text, const std::string& label, std::function<void()> stay,
             std::function<void()> otherwise);
    void LetChoose();
    void ShowWaiting(bool waiting);
    void SetChoices();
    void StatusUpdatedHandler(ServerStatus status);
    void ServiceConnectionHandler(ServiceSignIn::ServiceTypes service, bool success,
                                  const std::string& mainStatus, const std::string& code,
                                  const std::string& message);
    engine::Routine GoToMainScreen();

    bool _signsUp = false;  // a new account is being made, since the server has refused the old one
};
