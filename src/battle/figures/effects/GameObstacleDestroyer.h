#pragma once
#include "battle/figures/effects/ClipSounds.h"

#include <functional>

namespace engine {
class Animator;
}

// How an obstacle breaks before it is taken from the board.
class GameObstacleDestroyer : public ClipSounds {
  public:
    using Callback = std::function<void()>;

    engine::Ref<engine::Animator> Animator{};  // switched off until the obstacle breaks

    void PlayDestruction(Callback done);
    void AnimationDone();  // called by the clip of the destruction
    void OnDisabled() override { _callback = nullptr; }

  private:
    Callback _callback{};
};
