#pragma once
#include "engine/core/Clock.h"

#include <cstdint>

class VanePackage;

// The game server's time, as its replies tell it.
class ServerClock {
  public:
    void Read(const VanePackage& reply);
    engine::Clock::Ticks LocalDate(int64_t serverTime) const;  // the server's time as a local date
    engine::Clock::Ticks Now() const;  // in UTC. Until a reply has brought it, this device's time
    engine::Clock::Ticks WhenSaid(const VanePackage& reply) const;

  private:
    int64_t _time = 0;               // seconds, as last told; 0: never
    engine::Clock::Ticks _when = 0;  // the device's local time at that moment
};
