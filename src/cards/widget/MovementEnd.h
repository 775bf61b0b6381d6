#pragma once
#include <functional>
#include <memory>
#include <string_view>

namespace engine {
class Animator;
}

// Calls back once when an animation is over, or in one of the next frames if the animator stands still, does
// not know the animation, or is gone.
class MovementEnd {
  public:
    using Call = std::function<void()>;

    // Starts an animation. If the one before is not over yet, its callback is dropped.
    void Begin(engine::Animator* animator, std::string_view trigger, Call done);
    void Come();     // to be called when the animation is over
    void Look();     // calls back in one of the next frames if the animator stands still
    void Abort();    // the animation is broken off: calls back in the next frame, unless a newer one begins
    void Release();  // like Abort, but calls back even if a newer animation begins

  private:
    struct Movement;
    std::shared_ptr<Movement> _movement{};
};
