#pragma once
#include "engine/core/Component.h"

#include <limits>

// Plans the next request for a record that could not be loaded: as soon as the server has answered any other
// request, but at most once a minute, and after ten minutes at the latest.
class NextTry {
  public:
    void Fail(engine::Component& record);
    void Wait();  // the answer has brought nothing new: tries again in ten minutes
    void Drop() { _isPlanned = false; }
    bool IsPlanned() const { return _isPlanned; }
    bool IsDue() const;

  private:
    bool _isPlanned = false, _isAnswering = false;
    double _since = -std::numeric_limits<double>::infinity(), _notBefore = 0;  // unscaled seconds
};
