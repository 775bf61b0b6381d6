/*
 * Takes a rewarded video from request to reward: the server names a video, the device plays it,
 * and a finished one is reported to the server, whose answer settles the reward. `_adShowing`
 * blocks a second video from the request until the result. `_currentAID` is filled only while a
 * result is awaited, and OnFrame watches the time during that span. A video without a timely
 * result moves to `_givenUp`, where a late report can still find it. Besides this, a timer and
 * `_nextTry` decide when the open slots are asked for again.
 */
#include "state/ads/ServerAds.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "foundation/device/PanelDB.h"
#include "net/reporting/AttributionManager.h"
#include "net/session/VaneNetwork.h"
#include "state/upward/CurrencyBar.h"
#include "state/upward/GameView.h"
#include "state/upward/Records.h"

#include <fmt/format.h>

AUTHORED(ServerAds, Component, GameID);

using Outcome = engine::RewardedVideoService::Outcome;

namespace {

constexpr float FullWait = 4 * 3600;  // seconds; nothing reads this duration of `MainTimer`
constexpr float TimeToBegin = 1;      // seconds after which a video has surely begun
constexpr float LongestResult = 10;   // seconds to wait for the result after the video

}  // namespace

void ServerAds::OnStarted() { engine::RewardedVideoService::Instance().Initialise(GameID); }

bool ServerAds::DoUpdateFromJSON(const engine::Json& section) {
    if (const float left = section["nts"].Float(); left > 0) MainTimer->StartTimer(FullWait, left);
    // The list is replaced as a whole, so a slot that the section leaves out is closed.
    _videoSlotsAvailable.clear();
    for (const engine::Json& slot : section["slots"].Elements()) _videoSlotsAvailable.insert(slot.TextOr(""));
    _nextTry.Drop();
    return true;
}

void ServerAds::FillRefreshPackage(VanePackage& package) {
    package.AddValue("a", "ads");
    package.AddValue("type", "get");
    package.TestPackage = true;
}

// If the reply brings no new time, the old timer would ask again in the next frame.
void ServerAds::OnRefreshSuccess(VanePackage&) {
    if (MainTimer->Remaining() > 0) return;
    MainTimer->StopTimer();
    // With no slot open and the timer stopped, `_nextTry` has to bring the next refresh.
    if (_videoSlotsAvailable.empty()) _nextTry.Wait();
}
void ServerAds::OnRefreshFail(VanePackage&) { _nextTry.Fail(*this); }

void ServerAds::OnFrame() {
    if (_nextTry.IsDue()) {
        // Dropped before Refresh, so that this try is not repeated in the next frame and a failure
        // can set a new one.
        _nextTry.Drop();
        Refresh();
    }
    if (MainTimer->IsStarted()) BaseServerTimedComponent::OnFrame();
    if (!_currentAID.empty()) WatchVideo();
}

// Gives a video up if its result does not come in time.
void ServerAds::WatchVideo() {
    _currentVideoTimer -= engine::Clock::UnscaledDelta();
    if (_currentVideoTimer > 0 || engine::RewardedVideoService::Instance().IsShowing()) return;
    // The first time the wait runs out, a second one starts. A video of 30 seconds leaves the
    // timer near -29; once it is off the screen, this allows 10 more seconds for the result, and
    // only after those is the video given up.
    if (!std::exchange(_isResultLate, true)) {
        engine::LogInfo("AD DONE SHOWING: conf NOT SENT");
        _currentVideoTimer = LongestResult;
        return;
    }
    // Stored first, because the call below clears `_currentAID` and `_listener`. `Rewarded` is
    // copied, since that call still reports false to it.
    _givenUp.insert_or_assign(_currentAID, Watched{_currentSlot, _listener.Rewarded});
    HandleRewardedVideoShowResult(Outcome::Failed);
}

bool ServerAds::VideoSlotAvailable(const std::string& slot) const {
    const bool open = _videoSlotsAvailable.contains(slot);
    const bool ready = engine::RewardedVideoService::Instance().IsReady(slot);
    PanelDB::AddLine("ads", fmt::format("{} open={} ready={}", slot, int(open), int(ready)));
    return open && ready;
}

PackagePointer ServerAds::MakeRequest(const char* type, OrderKind kind) {
    PackagePointer package = VanePackage::Make("play", kind);
    package->AddValue("a", "ads");
    package->AddValue("type", type);
    package->TestPackage = true;
    return package;
}

bool ServerAds::ShowRewardedVideo(const std::string& slot, Listener listener) {
    if (_adShowing || !VideoSlotAvailable(slot)) return false;
    // Set before the server answers, so a second call in the meantime is turned away.
    _adShowing = true;
    _listener = std::move(listener);
    const PackagePointer package = MakeRequest("reqShowVid", OrderKind::Once);
    package->AddValue("slot", slot);
    if (_listener.AddKeys) _listener.AddKeys(*package);
    package->CallbackSuccess = [self = engine::Ref(*this), slot](VanePackage& reply) {
        if (self) self->Requested(reply, slot);
    };
    package->CallbackError = [self = engine::Ref(*this)](VanePackage&) {
        if (self) self->Refused();
    };
    VaneNetwork::Instance->SessionSend(package);
    return true;
}

void ServerAds::Refused() {
    _adShowing = false;
    // The listener is taken out first, so `Failed` may itself start another video without losing
    // the new listener.
    const Listener listener = std::exchange(_listener, {});
    if (listener.Failed) listener.Failed();
}

void ServerAds::Requested(VanePackage& reply, const std::string& slot) {
    const std::string video = reply.ResponseJSON["rewardVid"].TextOr("0");
    if (video.empty() || video == "0") {
        engine::LogInfo("No video available at the current time.");
        return Refused();
    }
    // These values must be set before Show: `ended` compares `_currentAID` with its own video, and
    // WatchVideo needs a fresh timer.
    _currentAID = video;
    _currentSlot = reply.ResponseJSON["slot"].TextOr(slot);
    _currentVideoTimer = TimeToBegin;
    _isResultLate = false;
    engine::LogInfo("SHOW VIDEA: " + _currentSlot + " " + _currentAID);
    CurrencyBar::Instance().RefreshCurrencies();
    if (const auto granted = std::exchange(_listener.Granted, {})) granted(reply);
    GameView::Instance().ShowAdOverlay(true);
    const auto ended = [self = engine::Ref(*this), video](Outcome outcome) {
        if (!self) return;
        // A report for an older video must not end the current one. It is looked up in `_givenUp`
        // instead, and extract removes the entry, so a second report confirms nothing.
        if (self->_currentAID == video) return self->HandleRewardedVideoShowResult(outcome);
        const auto late = self->_givenUp.extract(video);
        if (late && outcome == Outcome::Finished) self->Confirm(video, late.mapped());
    };
    engine::RewardedVideoService::Instance().Show(_currentSlot, _currentAID, ended);
    if (AttributionManager::Instance) AttributionManager::Instance->Event_VideoWatchStart();
}

void ServerAds::HandleRewardedVideoShowResult(Outcome outcome) {
    engine::LogInfo("VIDEO DONE!");
    const bool completed = outcome == Outcome::Finished;
    if (completed) engine::LogInfo("Video completed - Offer a reward to the player");
    if (outcome == Outcome::Failed) engine::LogError("Video failed to show");
    if (outcome == Outcome::Skipped) engine::LogWarning("Video was skipped - Do NOT reward the player");
    GameView::Instance().ShowAdOverlay(false);
    // The state is cleared before the callbacks run, so `Ended` may ask for the next video at
    // once.
    const std::string video = std::exchange(_currentAID, {});
    _adShowing = false;
    const Listener listener = std::exchange(_listener, {});
    if (listener.Ended) listener.Ended(completed);
    if (completed && !video.empty())
        Confirm(video, {_currentSlot, listener.Rewarded});
    else if (listener.Rewarded)
        listener.Rewarded(false);
}

void ServerAds::Confirm(const std::string& video, const Watched& watched) {
    // Copies the callback and holds no reference to this object, so the server's answer can still
    // be passed on if the component is gone by then.
    const auto settle = [rewarded = watched.Rewarded](bool confirmed) {
        if (rewarded) rewarded(confirmed);
    };
    const PackagePointer package = MakeRequest("complVid", OrderKind::Payment);
    package->AddValue("aid", video);
    package->AddValue("slot", watched.Slot);
    package->CallbackSuccess = [settle](VanePackage&) { settle(true); };
    package->CallbackError = [settle](VanePackage&) { settle(false); };
    Records::Instance->Send(package);
    if (AttributionManager::Instance) AttributionManager::Instance->Event_VideoWatchCompleted();
}
