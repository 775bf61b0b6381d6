/*
 * Learns of maintenance from a polled status file and from server replies, and shows nothing, a
 * banner or a cover accordingly. Both sources lead to ReadServerStatus, which fills the public
 * status fields and calls UpdateDisplay to choose the panel. The return from down to available
 * takes another path: StartAgain waits briefly for unsent changes and then restarts the game.
 * OnFrame runs the poll and banner timers and turns an announcement into the cover when its time
 * comes, while ScreenWatch reports the screen changes that affect the banner.
 */
#include "net/status/VaneServerStatus.h"

#include "engine/authored/Registry.h"
#include "engine/core/Object.h"
#include "engine/core/OneOnly.h"
#include "engine/core/Untold.h"
#include "engine/net/HttpClient.h"
#include "engine/ui/Label.h"
#include "foundation/text/Util.h"
#include "net/connector/ReplyCheck.h"
#include "net/session/VaneNetwork.h"
#include "net/status/ScreenWatch.h"

#include <algorithm>

AUTHORED(VaneServerStatus, Component, StatusServerAddress, CheckInterval, ShowTimedDuration,
         ShowCloseDuration, PanelPreMessage, PanelServerDown, LabelPreMessage, LabelServerDown,
         ScreensShowAlways, ScreensShowTimed, HidePreMessage);

namespace {

using engine::Clock::Ticks;

constexpr double LongestFarewell = 5;  // seconds to wait at most until unsent changes are sent
constexpr auto WithoutReason = "The server is under maintenance. The game continues by itself afterwards.";

// The lists hold objects but ScreenWatch holds a component, so its host is compared. While no
// screen is known, the answer is false for either list.
bool Holds(const std::vector<engine::Ref<engine::Object>>& screens) {
    return ScreenWatch::Current && std::ranges::any_of(screens, [](const auto& screen) {
               return screen.Get() == &ScreenWatch::Current->Host();
           });
}

std::string ScreenName() { return ScreenWatch::Current ? ScreenWatch::Current->Host().Name() : "-"; }

}  // namespace

engine::Ref<VaneServerStatus> VaneServerStatus::Instance;

void VaneServerStatus::OnCreated() {
    // A second instance stops here, so it can't replace the first as the server's watcher.
    if (!engine::BecomeInstance(*this)) return;
    ServerWatcher::Use(this);
    // With the starting values this hides both panels, however the scene has left them.
    UpdateDisplay();
}
void VaneServerStatus::OnDestroyed() { ServerWatcher::Forget(*this); }

void VaneServerStatus::OnStarted() {
    ScreenWatch::Changed.Add(this, &VaneServerStatus::ScreenChanged);
    Poll();
}

// ---- asking -----------------------------------------------------------------------------------------------

void VaneServerStatus::Poll() {
    // Stops the count in OnFrame, so no second poll begins before this one is answered.
    _checkTimer = -1;
    const std::string address = VaneConnector::StatusFile(StatusServerAddress);
    engine::LogInfo("SERVERSTATUS: " + address);
    engine::HttpClient::Shared().Send({.Url = address, .MostBytes = 4 << 20},
                                      [self = engine::Ref(*this)](engine::HttpReply& reply) {
                                          if (!self) return;
                                          // Set before the success test, so a failed poll is
                                          // repeated as well. The interval counts from the answer,
                                          // not from the request.
                                          self->_checkTimer = 0;
                                          // Unchanged content is skipped; otherwise each poll
                                          // would bring back a banner that the player has closed.
                                          if (reply.IsSuccess() && reply.Body != self->_lastStatusContent)
                                              self->Polled(reply.Body);
                                      });
}

void VaneServerStatus::Polled(const std::string& content) {
    try {
        const engine::Json status = engine::Json::Parse(content);
        // Remembered only once it has been parsed, so unreadable content is tried again at the
        // next poll.
        _lastStatusContent = content;
        ReadServerStatus(status);
    } catch (const engine::JsonError&) {
        engine::LogWarning("The server's status could not be read");
    }
}

// Whether this same maintenance was announced before: the player may have closed its banner.
bool VaneServerStatus::HasAnnounced(const engine::Json& status) const {
    // _showingPre means announced, not visible: it stays true after the banner is closed. A
    // different time or text counts as new, a missing text as the same.
    return _showingPre && !ReplyCheck::SaysAvailable(status) && !ReplyCheck::IsRefusal(status) &&
           Util::FromEpoch(status["statuschangetime"].Long()) == StatusChangeTime &&
           status["textpre"].TextOr(StatusTextPre) == StatusTextPre;
}

void VaneServerStatus::ReadReply(const engine::Json& reply) {
    if (HasAnnounced(reply)) return;
    _lastStatusContent.clear();  // the next poll reads the status file even if it has not changed
    // If the reply says 12:05 and this device 12:00, the difference is 5 minutes, which ServerTime
    // adds from then on. It must be set before ReadServerStatus, whose display depends on
    // ServerTime.
    if (const int64_t time = reply["t"].Long(); time > 0)
        _serverIsAhead = Util::FromEpoch(time) - engine::Clock::UtcNow();
    ReadServerStatus(reply);
}

Ticks VaneServerStatus::ServerTime() const {
    return _serverIsAhead ? engine::Clock::UtcNow() + *_serverIsAhead : VaneNetwork::ServerNow();
}

// The time that this device's clock will show at `utc`, even if the clock is wrong.
std::string VaneServerStatus::LocalTime(Ticks utc) const {
    // If the device shows 15:00 when the server has 12:05, the difference is 2:55. A maintenance
    // at 13:05 is then shown as 16:00, one hour ahead on the player's clock.
    return engine::Clock::ShortTime(utc + (engine::Clock::LocalNow() - ServerTime()));
}

void VaneServerStatus::ReadServerStatus(const engine::Json& status) {
    if (!ReplyCheck::IsStatus(status)) return;
    TargetServerAvailable = ReplyCheck::SaysAvailable(status);
    // MaxDate means that no change is due. MinDate means that the maintenance has begun already,
    // so a report without a start time leads straight to the cover.
    StatusChangeTime = TargetServerAvailable ? engine::Clock::MaxDate : engine::Clock::MinDate;
    if (TargetServerAvailable) {
        StatusDuration = 0;
        StatusText.clear();
        StatusTextPre.clear();
        // False only after ShowServerDown. The return skips UpdateDisplay, so the cover stays up
        // until the game restarts; a maintenance that was merely announced goes on to
        // UpdateDisplay, which removes the banner.
        if (!_serverAvailable) {
            engine::StartRoutineFor(Host(), StartAgain());
            return;
        }
    } else {
        // A text or duration missing from the report keeps its earlier value.
        if (status.Has("text")) StatusText = status["text"].TextOr("");
        if (status.Has("textpre")) StatusTextPre = status["textpre"].TextOr("");
        if (status.Has("statuschangetime"))
            StatusChangeTime = Util::FromEpoch(status["statuschangetime"].Long());
        if (status.Has("statusduration")) StatusDuration = status["statusduration"].Int();
    }
    UpdateDisplay();
}

// Sends the player's unsent changes before the game is loaded anew.
engine::Routine VaneServerStatus::StartAgain() {
    // Set at once, so that another report during the wait does not start this routine a second
    // time.
    _serverAvailable = true;
    engine::Untold::TellAll();
    const double latest = engine::Clock::UnscaledTime() + LongestFarewell;
    while (engine::Untold::IsUnderWay() && engine::Clock::UnscaledTime() < latest)
        co_await engine::NextFrame();
    VaneNetwork::StartAgain();
}

// ---- banner and cover -------------------------------------------------------------------------------------

void VaneServerStatus::ShowBanner(bool show) const {
    if (PanelPreMessage) PanelPreMessage->SetActive(show);
}

void VaneServerStatus::UpdateDisplay() {
    // Both panels are hidden first, so the branches below need only show what they want.
    ShowBanner(false);
    if (PanelServerDown) PanelServerDown->SetActive(false);
    if (TargetServerAvailable)
        _showingPre = false;
    else if (_serverAvailable && StatusChangeTime > ServerTime())
        Announce();
    else  // also if the server counts as down and StatusChangeTime is still to come
        ShowServerDown();
}

void VaneServerStatus::Announce() {
    if (!StatusTextPre.empty()) {
        std::string text = StatusTextPre + "\n\nTime: " + LocalTime(StatusChangeTime);
        if (StatusDuration > 0) text += "    Exp Duration: " + std::to_string(StatusDuration) + " mins";
        if (LabelPreMessage) LabelPreMessage->SetText(text);
        ShowBanner(true);
    }
    // Set even if there is no text and so no banner, because OnFrame needs it to notice the start
    // of the maintenance.
    _showingPre = true;
    if (!Holds(ScreensShowAlways)) _showTimer = ShowTimedDuration;
}

void VaneServerStatus::ShowServerDown() {
    std::string text = StatusText.empty() ? WithoutReason : StatusText;
    // Without a known start there is no end to work out. A start at 14:00 and 90 minutes add 5400
    // seconds and give 15:30.
    if (StatusChangeTime > engine::Clock::MinDate && StatusDuration > 0)
        text +=
            "\n\nExpected End Time: " + LocalTime(Util::AddSeconds(StatusChangeTime, StatusDuration * 60.0));
    if (LabelServerDown) LabelServerDown->SetText(text);
    if (PanelServerDown) PanelServerDown->SetActive(true);
    _showingPre = false;
    // From now on a report that the server is available leads to StartAgain.
    _serverAvailable = false;
}

void VaneServerStatus::HidePreMessage() {
    ShowBanner(false);
    _showTimer = -1;
    _lastClosed = engine::Clock::UnscaledTime();
}

void VaneServerStatus::ScreenChanged() {
    if (!_showingPre) return;
    if (Holds(ScreensShowAlways)) {
        engine::LogInfo("SHOW ALWAYS " + ScreenName());
        // Below 0 the banner was not closed yet. With 600 seconds, one closed at 100 stays away at
        // 650 and may return from 700 on.
        const bool wasClosed =
            _lastClosed >= 0 && engine::Clock::UnscaledTime() - _lastClosed < double(ShowCloseDuration);
        if (!wasClosed && !StatusTextPre.empty()) ShowBanner(true);
        _showTimer = -1;
    } else if (Holds(ScreensShowTimed)) {
        engine::LogInfo("SHOW TIMED " + ScreenName());
        _showTimer = ShowTimedDuration;
    } else {
        engine::LogInfo("NOSHOW " + ScreenName());
        ShowBanner(false);
    }
}

void VaneServerStatus::OnFrame() {
    if (_checkTimer >= 0) {
        _checkTimer += engine::Clock::UnscaledDelta();
        if (_checkTimer >= CheckInterval) Poll();
    }
    // Brings up the cover on time without a new report. ShowServerDown clears _showingPre, so this
    // happens once.
    if (_showingPre && !TargetServerAvailable && StatusChangeTime <= ServerTime()) UpdateDisplay();
    if (_showTimer <= 0) return;
    _showTimer -= engine::Clock::UnscaledDelta();
    if (_showTimer <= 0) ShowBanner(false);
}
