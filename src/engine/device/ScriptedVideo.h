#pragma once
#include "engine/core/Completions.h"
#include "engine/device/RewardedVideo.h"

#include <string>
#include <utility>

namespace engine {

// For devices without videos: shows nothing, and reports the given outcome in the next frame.
class ScriptedVideo : public RewardedVideoService {
  public:
    explicit ScriptedVideo(Outcome outcome) : _outcome(outcome) {}
    void Initialise(const std::string&) override {}
    bool IsReady(const std::string&) const override { return true; }
    bool IsShowing() const override { return false; }
    void Show(const std::string&, const std::string&, std::function<void(Outcome)> done) override {
        Completions::Post([done = std::move(done), outcome = _outcome] { done(outcome); });
    }

  private:
    Outcome _outcome;
};

}  // namespace engine
