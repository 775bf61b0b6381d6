#pragma once
#include <cstdint>
#include <functional>
#include <memory>

// A wait for a tap where nobody can tap: the next frame answers. Each wait has a number, so that a caller who
// ends his own does not end one that another caller has begun since.
class AnsweredTap {
  public:
    int32_t Begin(std::function<void()> tapped);  // drops the answer to the wait before
    void End(int32_t wait);                       // 0: whichever runs

  private:
    std::shared_ptr<std::function<void()>> _tapped{};
    int32_t _number = 0;
};
