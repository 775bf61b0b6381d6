#pragma once
#include <cstdint>
#include <functional>
#include <memory>

// Replaces the wait for a tap where there is no board to tap on: calls back in the next frame. Each wait has
// a number, so that code which ends its own wait does not end a newer one.
class AnsweredTap {
  public:
    int32_t Begin(std::function<void()> tapped);  // drops the call of the last wait
    void End(int32_t wait);                       // 0: the current wait

  private:
    std::shared_ptr<std::function<void()>> _tapped{};
    int32_t _number = 0;
};
