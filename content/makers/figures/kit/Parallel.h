#pragma once

#include <functional>

// Calls work(0) to work(count - 1) on all cores, or here if this thread works alone.
void InParallel(int count, const std::function<void(int)>& work);

// While it lives, this thread works alone: others have the cores already.
class Alone {
  public:
    Alone();
    ~Alone();
    Alone(const Alone&) = delete;
    Alone& operator=(const Alone&) = delete;

  private:
    bool _before;
};
