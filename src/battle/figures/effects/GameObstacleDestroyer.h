#pragma once
#include "engine/core/Component.h"

#include <functional>
#include <memory>
#include <vector>

namespace engine {
class Animator;
class Sound;
}  // namespace engine

// How an obstacle breaks before it is taken from the board.
class GameObstacleDestroyer : public engine::Component {
  public:
    using Callback = std::function<void()>;

    engine::Ref<engine::Animator> Animator{};  // switched off until then
    std::vector<std::shared_ptr<engine::Sound>> SoundClips{};

    void PlayDestruction(Callback done);
    void AnimationDone();  // its clip calls it

  private:
    Callback _callback{};
};
