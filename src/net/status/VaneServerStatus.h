#pragma once
#include "engine/core/Clock.h"
#include "engine/core/Component.h"
#include "engine/core/Routine.h"
#include "net/connector/VaneConnector.h"

#include <optional>
#include <string>
#include <vector>

namespace engine {
class Label;
}

// Watches whether the game server is in maintenance: announces it on a banner, covers the game while the
// server is down, and starts afresh when it is back.
class VaneServerStatus : public engine::Component, public ServerWatcher {
  public:
    static engine::Ref<VaneServerStatus> Instance;

    // ---- set in the scene ----
    std::string StatusServerAddress{};  // ends with "/"
    float CheckInterval = 30;           // seconds, like the next two values
    float ShowTimedDuration = 20;       // how long the banner stays at most outside `ScreensShowAlways`
    float ShowCloseDuration = 600;      // how long it stays away once the player has closed it
    engine::Ref<engine::Object> PanelPreMessage{}, PanelServerDown{};
    engine::Ref<engine::Label> LabelPreMessage{}, LabelServerDown{};
    std::vector<engine::Ref<engine::Object>> ScreensShowAlways{}, ScreensShowTimed{};

    bool ServerAvailable() const override { return _serverAvailable; }
    void ReadReply(const engine::Json& reply) override;
    engine::Clock::Ticks ServerTime() const override;
    void ReadServerStatus(const engine::Json& status);
    void HidePreMessage();  // the banner's close button

    bool TargetServerAvailable = true;  // false: a maintenance begins or has begun at `StatusChangeTime`
    std::string StatusTextPre{}, StatusText{};
    engine::Clock::Ticks StatusChangeTime = engine::Clock::MaxDate;
    int32_t StatusDuration = 0;  // minutes

    void OnCreated() override;
    void OnStarted() override;
    void OnFrame() override;
    void OnDestroyed() override;

  private:
    bool HasAnnounced(const engine::Json& status) const;
    std::string LocalTime(engine::Clock::Ticks utc) const;
    void Poll();
    void Polled(const std::string& content);
    engine::Routine StartAgain();
    void UpdateDisplay();
    void Announce();
    void ShowServerDown();
    void ScreenChanged();
    void ShowBanner(bool show) const;

    bool _serverAvailable = true, _showingPre = false;
    float _checkTimer = -1;  // below 0 while a poll is on its way
    float _showTimer = -1;
    double _lastClosed = -1;
    std::string _lastStatusContent{};
    // How far the server's clock is ahead of this device's, by the last reply that told the server's status.
    std::optional<engine::Clock::Ticks> _serverIsAhead{};
};
