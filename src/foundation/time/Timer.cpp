/*
 * Turns seconds from server messages into end dates, and works out the time left from the current
 * date whenever it is asked for. Nothing here ticks: TimeResource catches up on its points when it
 * is read. The date that the seconds count from is shared by the whole file, so a SecondsCountFrom
 * must exist while the values of a message are being stored.
 */
#include "foundation/time/Timer.h"

#include "foundation/text/Util.h"

#include <algorithm>
#include <utility>

using engine::Clock::Ticks;
using engine::Clock::UtcNow;

namespace {

Ticks countedFrom = 0;

Ticks Beginning() { return countedFrom > 0 ? countedFrom : UtcNow(); }

double SecondsUntil(Ticks date) {
    return static_cast<double>(date - UtcNow()) / static_cast<double>(engine::Clock::TicksPerSecond);
}

int32_t RoundedUp(double seconds) {
    // NaN would pass through the clamp, and converting it to an integer is undefined. Infinite
    // values end at the integer limits.
    if (std::isnan(seconds)) return 0;
    return static_cast<int32_t>(std::clamp(std::ceil(seconds),
                                           static_cast<double>(std::numeric_limits<int32_t>::min()),
                                           static_cast<double>(std::numeric_limits<int32_t>::max())));
}

}  // namespace

// Keeps the date in force before, so that nested objects restore it in reverse order.
SecondsCountFrom::SecondsCountFrom(Ticks date) : _before(std::exchange(countedFrom, date)) {}
SecondsCountFrom::~SecondsCountFrom() { countedFrom = _before; }

Timer::Timer() = default;

Timer::Timer(float duration, float durationRemaining) {
    StartTimer(duration, durationRemaining);
    _isRunning = false;
}

Timer Timer::Until(Ticks endTime) {
    // The seconds are measured from now, so they must be added to now. With a message date 5
    // seconds old still in force, the timer would end 5 seconds early.
    const SecondsCountFrom now(0);
    return Timer(static_cast<float>(SecondsUntil(endTime)));
}

void Timer::StartTimer(float duration, float durationRemaining) {
    LastUpdateDateTime = UtcNow();
    EndDateTime = Util::AddSeconds(Beginning(), static_cast<double>(durationRemaining));
    LastUpdated = static_cast<float>(engine::Clock::UnscaledTime());
    Duration = duration;
    // The last term is minus the age of the message: 10 seconds left, sent 2 seconds ago, end 8
    // seconds after LastUpdated.
    EndTime = LastUpdated + durationRemaining + static_cast<float>(SecondsUntil(Beginning()));
    _isRunning = true;
}

void Timer::AddToTimer(float timeToAdd) {
    // Both ends and the duration move together, so the elapsed time stays the same: 5 of 10
    // seconds left plus 10 gives 15 of 20.
    EndDateTime = Util::AddSeconds(EndDateTime, static_cast<double>(timeToAdd));
    Duration += timeToAdd;
    EndTime += timeToAdd;
}

float Timer::Remaining() const { return static_cast<float>(SecondsUntil(EndDateTime)); }

void TimeResource::Update(const engine::Json& node) {
    Type = node["ty"].TextOr("");
    PointsMax = node["m"].Int();
    Interval = node["i"].Int();
    // Must come after Interval is set, as the end date is worked out from it.
    Update(node["p"].Int(), node["t"].Int());
}

void TimeResource::Update(int32_t points, int32_t timeSinceStarted) {
    _points = points;
    TimerStarted = Util::AddSeconds(Beginning(), -static_cast<double>(timeSinceStarted));
    EndDateTime = Util::AddSeconds(TimerStarted, Interval);
}

void TimeResource::Refresh() {
    const Ticks late = UtcNow() - EndDateTime;
    if (_points >= PointsMax || late <= 0) return;
    // If there is no interval, all points come back at once.
    const bool fillsUp = Type == "fixed" || Interval <= 0;
    const int64_t missing = static_cast<int64_t>(PointsMax) - _points;
    const Ticks step = Interval * engine::Clock::TicksPerSecond;
    // Rounds up, as passing the end date already earns a point: with an interval of 60 seconds and
    // 70 seconds late, 2 points return and the next is due in 50. The cap at `missing` keeps the
    // points within the maximum, and `fillsUp` avoids a division by zero.
    const int64_t steps = fillsUp ? 1 : std::min(missing, (late + step - 1) / step);
    _points = fillsUp ? PointsMax : static_cast<int32_t>(_points + steps);
    EndDateTime = Util::AddSeconds(EndDateTime, static_cast<double>(steps * Interval));
}

int32_t TimeResource::Points() {
    Refresh();
    return _points;
}

float TimeResource::Remaining() {
    Refresh();
    return static_cast<float>(SecondsUntil(EndDateTime));
}

RefreshTimer RefreshTimer::At(Ticks refreshTime) {
    RefreshTimer timer;
    timer.RefreshTime = refreshTime;
    // Needs RefreshTime to be set first, since it is measured from there to now.
    timer.InitialTimeToRefresh = timer.TimeToRefresh();
    return timer;
}

RefreshTimer::RefreshTimer(double secondsFromNow)
    : RefreshTime(Util::AddSeconds(Beginning(), secondsFromNow)),
      InitialTimeToRefresh(RoundedUp(secondsFromNow)) {}

// Rounding up gives 1 for 0.2 seconds left, and 0 until a full second has passed since the
// refresh.
int32_t RefreshTimer::TimeToRefresh() const { return RoundedUp(SecondsUntil(RefreshTime)); }
