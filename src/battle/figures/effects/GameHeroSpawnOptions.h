#pragma once
#include "engine/core/Component.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine {
class Sound;
}

// How a unit enters a running battle: turned to something on the board, with an animation if it has one.
class GameHeroSpawnOptions : public engine::Component {
  public:
    using Callback = std::function<void()>;

    std::string PointAtLevelObject{};
    bool SpawnAnimation = false;
    std::vector<std::shared_ptr<engine::Sound>> SoundClips{};

    void PerformSpawn(Callback done);

    // ---- what its clip calls; either ends it ----
    void SpawnDone() { End(); }
    void AnimationDone() { End(); }

  private:
    void End();

    Callback _callback{};
};
