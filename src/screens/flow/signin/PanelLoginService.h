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

// Signs in with the account that the device's platform knows; without one the player may go on with an
// account of this device alone. On a machine without a platform that is the way from the start.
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
    void Offer(std::vector<size_t> places);  // of the device's logins
    void Connect(const std::function<void(VaneNetwork&)>& byDevice);
    void Ask(const std::string& text, const std::string& label, std::function<void()> stay,
             std::function<void()> otherwise);
    void LetChoose();
    void ShowWaiting(bool waiting);
    void SetChoices();
    void StatusUpdatedHandler(ServerStatus status);
    void ServiceConnectionHandler(VaneNetwork::ServiceTypes service, bool success,
                                  const std::string& mainStatus, const std::string& code,
                                  const std::string& message);
    engine::Routine GoToMainScreen();

    bool _signsUp = false;  // as somebody new, in place of the one whom the server has refused
};
