#pragma once
#include <cstdint>
#include <string>

namespace engine {

// The client's clock: game time, real time and dates. All of them stand still within a frame.
namespace Clock {

// 100 ns steps since the first day of year 1.
using Ticks = int64_t;
constexpr Ticks TicksPerSecond = 10'000'000;
constexpr Ticks MinDate = 0;
constexpr Ticks MaxDate = 3'155'378'975'999'999'999;
constexpr Ticks UnixEpoch = 621'355'968'000'000'000;

double Time();          // game time in seconds: stops in a pause, runs faster with the speed factor
float Delta();          // seconds of game time in this frame
double UnscaledTime();  // real seconds since the start; a suspension counts
float UnscaledDelta();  // real seconds of this frame: 0.1 at most, but a suspension counts in full
Ticks UtcNow();
Ticks LocalNow();
uint64_t Frame();  // number of this frame

std::string ZoneName();              // name of the device's time zone, without daylight saving
int ZoneOffsetSeconds();             // seconds ahead of UTC, without daylight saving
std::string ShortTime(Ticks local);  // "14:05"

// Game time passes at Speed x Pause: two factors, since the end of a battle action resets the speed but must
// not end a pause.
void SetSpeed(float factor);
void SetPause(float factor);
float Speed();
float Pause();

// The frame loop moves the clock on by the time that has passed. Game time stands still while the client is
// suspended.
void Advance(double realSeconds, double gameSeconds);
inline void Advance(double realSeconds) { Advance(realSeconds, realSeconds); }
// Adds real time that is part of no frame: dates and UnscaledTime count it, movement does not.
void Miss(double realSeconds);
// A fresh clock at the given date. Tests use it; the client sets the device's date once at its start.
void Reset(Ticks utc = UnixEpoch + 1'767'225'600 * TicksPerSecond);

// The device's own clocks, which also run within a frame.
double DeviceSeconds();  // also counts while the client is suspended
Ticks DeviceUtc();

}  // namespace Clock
}  // namespace engine
