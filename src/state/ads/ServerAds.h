#pragma once
#include "engine/device/RewardedVideo.h"
#include "net/package/VanePackage.h"
#include "state/hub/BaseServerTimedComponent.h"
#include "state/hub/NextTry.h"

#include <map>
#include <set>

// Videos that are watched for a reward: the server says in which places, the device whether it has one. The
// reward comes from the server.
class ServerAds : public BaseServerTimedComponent {
  public:
    std::string GameID{};  // of the video service

    bool VideoSlotAvailable(const std::string& slot) const;
    struct Listener {
        std::function<void(VanePackage&)> AddKeys{};
        VanePackage::Function Granted{};              // the video begins
        std::function<void()> Failed{};               // there will be none
        std::function<void(bool completed)> Ended{};  // only a whole one is rewarded
        // Last of all: whether the server has confirmed it. True after false when its end was told late.
        std::function<void(bool)> Rewarded{};
    };
    // False, and nobody is called, when there is no video or one is on.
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
    void Confirm(const std::string& video, const Watched& watched);  // so that its reward comes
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
