#include "state/sync/ReplyOrder.h"

#include "engine/core/Clock.h"
#include "net/package/VanePackage.h"
#include "net/session/VaneNetwork.h"

#include <utility>

// The server's times are compared only if both requests were under way at once, and in one session: a server
// may be several machines with different clocks.
bool ReplyOrder::WasOvertaken(const VanePackage& reply) {
    const std::string session = VaneNetwork::Instance ? VaneNetwork::Instance->SharedID : "";
    if (std::exchange(_session, session) != session) _last = {};
    const Times now{reply.ResponseJSON["t"].Long(), reply.TimeSent, engine::Clock::UnscaledTime()};
    if (now.Written <= 0) return false;
    if (now.Asked < _last.Read && std::pair(_last.Written, _last.Asked) > std::pair(now.Written, now.Asked))
        return true;
    _last = now;
    return false;
}
