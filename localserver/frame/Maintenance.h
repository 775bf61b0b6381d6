#pragma once
#include "base/Json.h"

#include <cstdint>

// Whether the game is open. The same object is the status file and, while the server is down, every reply.
class Maintenance {
  public:
    // {text, textpre, statuschangetime, statusduration}; null opens the game again.
    void Set(const Json& notice) {
        _status = {{"serverstatus", notice.IsNull() ? 1 : 0}};
        _status.Merge(notice);
    }
    const Json& Status() const { return _status; }
    bool IsDown(std::int64_t now) const {
        return _status["serverstatus"].Int() != 1 && _status["statuschangetime"].Int() <= now;
    }

  private:
    Json _status{{"serverstatus", 1}};
};
