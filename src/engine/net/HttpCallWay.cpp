// Simulates a slow or lossy connection, for tests. The server answers at once, and two headers of its answer
// say what the client simulates. Builds for a store ignore both.
//     X-Late: SECONDS   the reply comes this much later, by the client's clock
//     X-Lost: 1         the request has not arrived
// A lost request is sent again with pauses that double, for less than a minute, even if its caller has given
// up: a system does the same with packets.
#include "engine/core/Clock.h"
#include "engine/net/HttpCall.h"
#include "engine/net/HttpClient.h"
#include "engine/net/HttpWorker.h"

#include <algorithm>
#include <cstdlib>

namespace engine {
namespace {

constexpr double FirstPause = 0.2, LongestPause = 30;

bool IsLost(const HttpReply& reply) { return !reply.Header("X-Lost").empty(); }
double Lateness(const HttpReply& reply) { return std::strtod(reply.Header("X-Late").c_str(), nullptr); }

}  // namespace

void HttpCall::Arrive(const std::shared_ptr<HttpCall>& call, const HttpRequest& request) {
    if (call->_mayBeDelayed && (IsLost(call->_reply) || Lateness(call->_reply) > 0))
        StartRoutine(Travel(call, request));
    else
        call->Complete();
}

Routine HttpCall::Travel(std::shared_ptr<HttpCall> call, HttpRequest request) {
    HttpReply reply = std::move(call->_reply);
    double due = call->_askedAt;  // counts from the request, not from the frame of the answer
    for (double pause = FirstPause; IsLost(reply) && pause < LongestPause; pause *= 2) {
        due += pause;
        RoutineHandle waiting = StartRoutine(WaitUntil(call, due));
        co_await waiting;
        const std::shared_ptr<HttpCall> again = call->SendAgain(request);
        while (!again->_done) co_await NextFrame();
        reply = std::move(again->_reply);
    }
    if (IsLost(reply)) reply = {.Error = "The request was lost"};
    due += Lateness(reply);
    RoutineHandle waiting = StartRoutine(WaitUntil(call, due));
    co_await waiting;
    if (!call->IsWaitedFor()) co_return;
    call->_reply = std::move(reply);
    call->Complete();
}

std::shared_ptr<HttpCall> HttpCall::SendAgain(const HttpRequest& request) const {
    const auto again = std::make_shared<HttpCall>();
    if (const auto worker = _worker.lock())
        worker->Start({request, _settings, again});
    else
        again->_done = true;  // the HTTP client has been destroyed
    return again;
}

// Returns at `due`. If the call is cancelled or runs out of time before, completes it.
Routine HttpCall::WaitUntil(std::shared_ptr<HttpCall> call, double due) {
    for (;;) {
        const double now = std::min(Clock::UnscaledTime(), due);
        if (call->IsWaitedFor() && (call->_cancelled || now >= call->_askedAt + call->_patience)) {
            call->_reply = {.Outcome = HttpOutcome::TimeOut, .Error = "No reply in time"};
            call->Complete();
        }
        if (now >= due) co_return;
        co_await NextFrame();
    }
}

}  // namespace engine
