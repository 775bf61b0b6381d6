#pragma once
#include "engine/data/EnumNames.h"

#include <functional>
#include <memory>
#include <string>

namespace engine {

// Videos that a player watches for a reward. Each started video calls `done` exactly once.
class RewardedVideoService {
  public:
    enum class Outcome { Finished, Skipped, Failed };
    virtual ~RewardedVideoService() = default;
    virtual void Initialise(const std::string& gameId) = 0;
    virtual bool IsReady(const std::string& placement) const = 0;
    virtual bool IsShowing() const = 0;
    // The service reports to the game's server, under `viewId`, that the player has watched the video.
    virtual void Show(const std::string& placement, const std::string& viewId,
                      std::function<void(Outcome)> done) = 0;

    // A desktop computer has no videos to show.
    static RewardedVideoService& Instance();
    static void Use(std::unique_ptr<RewardedVideoService> service);
};
ENUM_NAMES(RewardedVideoService::Outcome, Finished, Skipped, Failed)

}  // namespace engine
