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
    float GrowTime = 0;  // seconds in which the unit grows to its size, while the battle goes on

    void PerformSpawn(Callback done);
    void OnDisabled() override { _callback = nullptr; }

    // ---- called by the spawn clip: the first call ends the spawn ----
    void SpawnDone() { End(); }
    void AnimationDone() { End(); }

  private:
    engine::Object& Figure() const;  // what turns and grows: the anchor, if the unit has one
    void FaceLevelObject() const;
    void Grow() const;
    bool StartAnimation() const;
    void End();

    Callback _callback{};
};
