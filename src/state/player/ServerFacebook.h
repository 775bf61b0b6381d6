#pragma once
#include "engine/core/Component.h"

#include <string>

namespace engine {
class Label;
}

// Links the player with his account in the social network. The server counts his friends there.
class ServerFacebook : public engine::Component {
  public:
    engine::Ref<engine::Label> StatusLabel{};
    engine::Ref<engine::Object> LoginButton{};  // hidden where there is no social network
    int32_t FriendsCount = 0;                   // 0 until the server has sent the number

    static bool IsLoggedIn();
    void Login();
    void SendRefreshToServer();
    void RefreshStatus();

    void OnCreated() override;
    void OnStarted() override { RefreshStatus(); }

  private:
    static void ShowError(const std::string& text, const std::string& reason);
};
