/*
 * Derives game time, real time and dates from one state, which moves on only in Advance, Miss and
 * Reset, so readers between those calls agree with each other. The date is not stored but computed
 * as the start plus the unscaled time, so neither pause nor speed touches it. The device functions
 * bypass this state and ask the system.
 */
#include "engine/core/Clock.h"

#include <fmt/format.h>

#include <cmath>
#include <ctime>

namespace engine::Clock {
namespace {

struct ClockState {
    double Time = 0, Unscaled = 0;
    float Delta = 0, UnscaledDelta = 0, Speed = 1, Pause = 1;
    // The same date as the default of Reset, so a clock that was never reset starts like a fresh
    // one.
    Ticks Start = UnixEpoch + 1'767'225'600 * TicksPerSecond;
    uint64_t Frame = 0;
};
ClockState state;

tm LocalTime(time_t seconds) {
    tm result{};
    localtime_r(&seconds, &result);
    return result;
}

time_t UnixSeconds(Ticks ticks) { return (ticks - UnixEpoch) / TicksPerSecond; }

// The current local time; during daylight saving, the local time some months later, when it has ended.
tm StandardTime() {
    constexpr time_t Month = time_t{30} * 24 * 3600;
    time_t seconds = UnixSeconds(UtcNow());
    tm time = LocalTime(seconds);
    // Stops at the first date without daylight saving. From 15 July, in a zone that changes back
    // in late October, four steps lead to 12 November. The limit of twelve ends the search in a
    // zone that reports daylight saving all year.
    for (int month = 1; month <= 12 && time.tm_isdst > 0; ++month) time = LocalTime(seconds += Month);
    return time;
}

}  // namespace

double Time() { return state.Time; }
float Delta() { return state.Delta; }
double UnscaledTime() { return state.Unscaled; }
float UnscaledDelta() { return state.UnscaledDelta; }
uint64_t Frame() { return state.Frame; }

Ticks UtcNow() { return state.Start + std::llround(state.Unscaled * static_cast<double>(TicksPerSecond)); }
// Uses the offset in force at this moment, daylight saving included, unlike ZoneOffsetSeconds.
Ticks LocalNow() { return UtcNow() + LocalTime(UnixSeconds(UtcNow())).tm_gmtoff * TicksPerSecond; }

std::string ZoneName() { return StandardTime().tm_zone; }
int ZoneOffsetSeconds() { return static_cast<int>(StandardTime().tm_gmtoff); }

std::string ShortTime(Ticks local) {
    // Cuts seconds off instead of rounding: 14:05:59 gives minute 845 of the day, hence "14:05".
    const Ticks minutes = local / TicksPerSecond / 60 % (Ticks{24} * 60);
    return fmt::format("{:02}:{:02}", minutes / 60, minutes % 60);
}

void SetSpeed(float factor) { state.Speed = factor; }
void SetPause(float factor) { state.Pause = factor; }
float Speed() { return state.Speed; }
float Pause() { return state.Pause; }

void Advance(double realSeconds, double gameSeconds) {
    ++state.Frame;
    // With a pause factor of 0 this is 0: Time stands still while Unscaled and Frame go on.
    const double scaled = gameSeconds * static_cast<double>(state.Speed) * static_cast<double>(state.Pause);
    state.UnscaledDelta = static_cast<float>(realSeconds);
    state.Unscaled += realSeconds;
    state.Delta = static_cast<float>(scaled);
    state.Time += scaled;
}

void Miss(double realSeconds) { state.Unscaled += realSeconds; }

void Reset(Ticks utc) {
    // Also puts speed and pause back to 1 and the frame number to 0.
    state = {};
    state.Start = utc;
}

double DeviceSeconds() {
    timespec now{};
    // Counts from the device's boot, so only differences between two readings are meaningful.
    clock_gettime(CLOCK_BOOTTIME, &now);
    return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9;
}

Ticks DeviceUtc() {
    timespec now{};
    clock_gettime(CLOCK_REALTIME, &now);
    // A tick is 100 ns, hence the division.
    return UnixEpoch + now.tv_sec * TicksPerSecond + now.tv_nsec / 100;
}

}  // namespace engine::Clock
