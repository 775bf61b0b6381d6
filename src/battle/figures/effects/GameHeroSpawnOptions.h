#pragma once
#include "battle/figures/effects/ClipSounds.h"

#include <functional>
#include <string>

// How a unit enters a running battle: turned to something on the board, with an animation if it has one.
class GameHeroSpawnOptions : public ClipSounds {
  public:
    using Callback = std::function<void()>;

    std::string PointAtLevelObject{};
    bool SpawnAnimation = false;

    void PerformSpawn(Callback done);
    void OnDisabled() override { _callback = nullptr; }

    // ---- what its clip calls; either ends it ----
    void SpawnDone() { End(); }
    void AnimationDone() { End(); }

  private:
    void FaceLevelObject() const;
    bool StartAnimation() const;
    void End();

    Callback _callback{};
};
