#pragma once
#include "base/Json.h"

#include <algorithm>
#include <cstdint>
#include <utility>

// Whether the game is open or closed for maintenance. `Status` is the content of the status file and, while
// the game is closed, of each reply.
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
    // Seconds for which the game has been closed since the last call.
    std::int64_t TakeSecondsDown(std::int64_t now) {
        const std::int64_t since = std::max(_status["statuschangetime"].Int(), std::exchange(_asked, now));
        return IsDown(now) ? now - since : 0;
    }

  private:
    Json _status{{"serverstatus", 1}};
    std::int64_t _asked = 0;
};
