#pragma once

#include <functional>

// Calls work(0) to work(count - 1) on all cores, or here if this thread works alone.
void InParallel(int count, const std::function<void(int)>& work);

// While an object of this class exists, InParallel uses only this thread: the other cores are busy already.
class Alone {
  public:
    Alone();
    ~Alone();
    Alone(const Alone&) = delete;
    Alone& operator=(const Alone&) = delete;

  private:
    bool _before;
};
