#pragma once
#include "engine/core/Completions.h"
#include "engine/device/RewardedVideo.h"

#include <string>
#include <utility>

namespace engine {

// Replaces the videos on devices that have none: each video ends in the next frame with the given outcome.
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
