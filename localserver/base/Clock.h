#pragma once
#include <chrono>
#include <cstdint>

// The time of the game server. A test lets it jump ahead, to see what a day brings.
class Clock {
  public:
    std::int64_t Now() const {
        using namespace std::chrono;
        return duration_cast<seconds>(system_clock::now().time_since_epoch()).count() + _ahead;
    }
    void Advance(std::int64_t seconds) { _ahead += seconds; }

  private:
    std::int64_t _ahead = 0;
};
