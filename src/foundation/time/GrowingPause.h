#pragma once
#include "engine/core/Clock.h"

#include <algorithm>
#include <utility>

// Pauses between requests that are repeated while their answers change nothing, in seconds of real time. Each
// pause is twice as long as the one before, up to the longest.
class GrowingPause {
  public:
    GrowingPause(double first, double longest) : _first(first), _longest(longest), _next(first) {}

    double Next() { return std::exchange(_next, std::min(2 * _next, _longest)); }
    // Returns true if the request is due again, and begins the next pause.
    bool IsOver() {
        const double now = engine::Clock::UnscaledTime();
        if (now < _until) return false;
        _until = now + Next();
        return true;
    }
    void Reset() {  // to be called when an answer has changed something
        _next = _first;
        _until = 0;
    }

  private:
    double _first, _longest, _next, _until = 0;
};
