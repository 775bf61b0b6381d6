#pragma once
#include <chrono>
#include <cstdint>
#include <functional>
#include <utility>

// The time of the game server, in seconds since 1970. Tests set it ahead, to see what a new day changes.
class Clock {
  public:
    using Source = std::function<std::int64_t()>;
    static std::int64_t OfMachine() {
        using namespace std::chrono;
        return duration_cast<seconds>(system_clock::now().time_since_epoch()).count();
    }
    // A clock that shows `moment` now, and goes on whatever the machine's date is.
    static Source BeginningAt(std::int64_t moment) {
        using namespace std::chrono;
        return [moment, start = steady_clock::now()] {
            return moment + duration_cast<seconds>(steady_clock::now() - start).count();
        };
    }

    explicit Clock(Source time = OfMachine) : _time(std::move(time)) {}
    std::int64_t Now() const { return _time() + _ahead; }
    void Advance(std::int64_t seconds) { _ahead += seconds; }

  private:
    Source _time;
    std::int64_t _ahead = 0;
};
