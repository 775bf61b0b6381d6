#pragma once

#include <cstdint>

namespace sound {

// Random numbers that are the same on every machine and in every build.
class Chance {
  public:
    explicit Chance(uint64_t seed) : _state(seed * 0x9E3779B97F4A7C15u + 0x2545F4914F6CDD1Du) {
        Next();
        Next();
    }

    uint64_t Next() {
        _state ^= _state >> 12;
        _state ^= _state << 25;
        _state ^= _state >> 27;
        return _state * 0x2545F4914F6CDD1Du;
    }
    double Between(double low, double high) { return low + (high - low) * double(Next() >> 11) * 0x1p-53; }
    // White noise, -1 to 1.
    float Noise() { return float(int64_t(Next()) >> 40) * 0x1p-23f; }
    // Around 0, seldom beyond twice the spread.
    double Around(double spread) { return spread * (Between(-1, 1) + Between(-1, 1) + Between(-1, 1)); }

  private:
    uint64_t _state;
};

}  // namespace sound
