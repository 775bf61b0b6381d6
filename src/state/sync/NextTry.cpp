/*
 * Decides when a failed or fruitless request may be repeated: Fail and Wait set the times, and the
 * caller polls IsDue.
 */
#include "state/sync/NextTry.h"

#include "engine/core/Clock.h"
#include "net/session/VaneNetwork.h"

#include <algorithm>

namespace {

constexpr double Minute = 60, Longest = 10 * Minute;

}  // namespace

void NextTry::Fail(engine::Component& record) {
    const double now = engine::Clock::UnscaledTime();
    // The minute counts from the previous failure: failures at 100 and 130 seconds allow a retry
    // from 100 and from 160.
    _notBefore = std::max(now, _since + Minute);
    _since = now;
    _isPlanned = true;
    _isAnswering = false;
    if (VaneNetwork::Instance && VaneNetwork::Instance->Connector)
        VaneNetwork::Instance->Connector->SubscribePackageReceived.Subscribe(
            record, [this](VanePackage& reply) { _isAnswering |= !reply.IsDataPackage; });
}

void NextTry::Wait() {
    _since = engine::Clock::UnscaledTime();
    _notBefore = _since + Longest;
    _isPlanned = true;
    _isAnswering = false;
}

bool NextTry::IsDue() const {
    const double now = engine::Clock::UnscaledTime();
    return _isPlanned && (now >= _since + Longest || (_isAnswering && now >= _notBefore));
}
