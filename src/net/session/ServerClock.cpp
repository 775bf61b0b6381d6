#include "net/session/ServerClock.h"

#include "foundation/text/Util.h"
#include "net/package/VanePackage.h"

#include <algorithm>

namespace {

// The server's time in a reply; 0 without one. In static pages "t" means something else.
int64_t TimeIn(const VanePackage& reply) { return reply.IsDataPackage ? 0 : reply.ResponseJSON["t"].Long(); }

}  // namespace

void ServerClock::Read(const VanePackage& reply) {
    const int64_t time = TimeIn(reply);
    if (time <= 0) return;
    _time = time;
    _when = engine::Clock::LocalNow() - (engine::Clock::UtcNow() - reply.SaidAt);
}

engine::Clock::Ticks ServerClock::LocalDate(int64_t serverTime) const {
    if (_time == 0)
        return Util::FromEpoch(serverTime) + (engine::Clock::LocalNow() - engine::Clock::UtcNow());
    return Util::AddSeconds(_when, static_cast<double>(serverTime) - static_cast<double>(_time));
}

engine::Clock::Ticks ServerClock::Now() const {
    return _time == 0 ? engine::Clock::UtcNow()
                      : Util::FromEpoch(_time) + (engine::Clock::LocalNow() - _when);
}

engine::Clock::Ticks ServerClock::WhenSaid(const VanePackage& reply) const {
    const engine::Clock::Ticks now = engine::Clock::UtcNow();
    const int64_t time = TimeIn(reply);
    if (time <= 0 || _time == 0) return now;
    // `late`: how long ago the server wrote the reply, less one second. The server sends its time in whole
    // seconds, and no countdown may end before the server's.
    const engine::Clock::Ticks late = Now() - Util::FromEpoch(time) - engine::Clock::TicksPerSecond;
    // An answer can't be older than its request, even if a clock was set meanwhile.
    return now - std::max<engine::Clock::Ticks>(std::min(late, now - reply.CreatedTime), 0);
}
