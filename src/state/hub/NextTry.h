#pragma once
#include "engine/core/Component.h"

#include <limits>

// When a record that could not be had is asked for once more: as soon as the server has answered anything
// else, and at most once a minute; in ten minutes whatever happens.
class NextTry {
  public:
    void Fail(engine::Component& record);
    void Wait();  // there was an answer, but nothing new in it
    void Drop() { _isPlanned = false; }
    bool IsPlanned() const { return _isPlanned; }
    bool IsDue() const;

  private:
    bool _isPlanned = false, _isAnswering = false;
    double _since = -std::numeric_limits<double>::infinity(), _notBefore = 0;  // unscaled seconds
};
