#pragma once
#include <functional>
#include <memory>
#include <string_view>

namespace engine {
class Animator;
}

// The end of a movement that somebody waits for. It comes once: when the movement is over, or in one of the
// next frames' completions if the animator stands still by then, does not know the movement, or is gone.
class MovementEnd {
  public:
    using Call = std::function<void()>;

    // Starts a movement of the animator. Whoever still waits for the one before is dropped.
    void Begin(engine::Animator* animator, std::string_view trigger, Call done);
    void Come();     // the movement is over
    void Look();     // the animator may have been switched off: unless it moves again by the next frame
    void Abort();    // the movement was broken off: comes in the next frame, if no newer one drops it
    void Release();  // ... and no newer one does

  private:
    struct Movement;
    std::shared_ptr<Movement> _movement{};
};
