#pragma once
#include "engine/core/Clock.h"
#include "engine/data/Json.h"

#include <cmath>
#include <cstdint>
#include <limits>
#include <string>

// While this object exists, the seconds in a server's message count from `date`, when the message was sent,
// and not from its arrival. Date 0 stands for now.
class SecondsCountFrom {
  public:
    explicit SecondsCountFrom(engine::Clock::Ticks date);
    ~SecondsCountFrom();
    SecondsCountFrom(const SecondsCountFrom&) = delete;
    SecondsCountFrom& operator=(const SecondsCountFrom&) = delete;

  private:
    engine::Clock::Ticks _before;
};

// A countdown in seconds. Its end is kept as a date and as a time of the engine's clock, which both go on
// while the client is suspended. Records may share a timer: a restart then counts for all of them.
class Timer {
  public:
    // A timer that was never set: Remaining() is far below 0, and EndTime is infinite.
    Timer();
    explicit Timer(float durationRemaining) { StartTimer(durationRemaining, durationRemaining); }
    // Remaining() counts down, but IsRunning() is false until StartTimer.
    Timer(float duration, float durationRemaining);
    static Timer Until(engine::Clock::Ticks endTime);

    void StartTimer(float duration, float durationRemaining);
    void StopTimer() { _isRunning = false; }
    void AddToTimer(float timeToAdd);
    Timer Copy() const { return *this; }

    bool IsRunning() const { return _isRunning && Remaining() > 0; }
    // True from StartTimer until StopTimer, even if no time is left.
    bool IsStarted() const { return _isRunning; }
    float Remaining() const;  // seconds; below 0 after the end
    float RemainingRatio() const { return Remaining() / Duration; }

    float LastUpdated = 0;  // seconds on the engine's clock
    float Duration = std::numeric_limits<float>::infinity();
    float EndTime = std::numeric_limits<float>::infinity();
    engine::Clock::Ticks LastUpdateDateTime = 0;
    engine::Clock::Ticks EndDateTime = 0;

  private:
    bool _isRunning = false;
};

// Points that come back, one after each interval, up to a maximum.
class TimeResource {
  public:
    int32_t PointsMax = 0;
    int32_t Interval = 0;  // seconds
    std::string Type{};    // "fixed": all points come back after one interval
    engine::Clock::Ticks TimerStarted = 0;
    engine::Clock::Ticks EndDateTime = 0;

    void Update(const engine::Json& node);
    void Update(int32_t points, int32_t timeSinceStarted);
    void Refresh();
    int32_t Points();
    void SetPoints(int32_t points) { _points = points; }
    int32_t PointsFromMax() { return PointsMax - Points(); }
    float Remaining();  // seconds until the next point; has no meaning while all points are there

  private:
    int32_t _points = 0;
};

// The time at which the server will renew something, and the seconds that were left when the server sent it.
class RefreshTimer {
  public:
    static RefreshTimer At(engine::Clock::Ticks refreshTime);
    explicit RefreshTimer(double secondsFromNow = 0);

    engine::Clock::Ticks RefreshTime = 0;
    int32_t InitialTimeToRefresh = 0;
    int32_t TimeToRefresh() const;  // seconds, rounded up; below 0 after that time
};
