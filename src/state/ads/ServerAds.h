#pragma once
#include "engine/device/RewardedVideo.h"
#include "net/package/VanePackage.h"
#include "state/sync/BaseServerTimedComponent.h"
#include "state/sync/NextTry.h"

#include <map>
#include <set>

// Videos that are watched for gems (slot "std") or for a locked card ("rwc"). The server says which slots are
// open, and gives the reward; the device tells whether it has a video.
class ServerAds : public BaseServerTimedComponent {
  public:
    std::string GameID{};  // the game's ID at the video service

    bool VideoSlotAvailable(const std::string& slot) const;
    struct Listener {
        std::function<void(VanePackage&)> AddKeys{};
        VanePackage::Function Granted{};              // the video begins
        std::function<void()> Failed{};               // no video will be shown
        std::function<void(bool completed)> Ended{};  // only a video watched to its end is rewarded
        // Called after `Ended`: whether the server has confirmed the reward. After false it may be called a
        // second time, if the end of the video is reported late.
        std::function<void(bool)> Rewarded{};
    };
    // Returns false and calls nothing if there is no video, or if one is already running.
    bool ShowRewardedVideo(const std::string& slot, Listener listener);

    std::string JsonIndex() const override { return "ads"; }
    bool DoUpdateFromJSON(const engine::Json& section) override;
    void FillRefreshPackage(VanePackage& package) override;
    void OnRefreshSuccess(VanePackage& reply) override;
    void OnRefreshFail(VanePackage& reply) override;
    void OnStarted() override;
    void OnFrame() override;

  private:
    struct Watched {
        std::string Slot{};
        std::function<void(bool)> Rewarded{};
    };
    void Confirm(const std::string& video, const Watched& watched);  // asks the server for the reward
    void Requested(VanePackage& reply, const std::string& slot);
    void HandleRewardedVideoShowResult(engine::RewardedVideoService::Outcome outcome);
    void Refused();
    void WatchVideo();
    static PackagePointer MakeRequest(const char* type, OrderKind kind);

    std::set<std::string> _videoSlotsAvailable{};
    bool _adShowing = false;
    std::string _currentAID{}, _currentSlot{};
    float _currentVideoTimer = 0;
    bool _isResultLate = false;
    std::map<std::string, Watched> _givenUp{};  // videos whose result has not come in time, by their ID
    Listener _listener{};
    NextTry _nextTry{};
};
