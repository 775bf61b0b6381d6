#pragma once

#include <cstdint>
#include <glm/glm.hpp>
#include <string_view>

namespace art {

// Hashes are the same on every machine, so that equal sources give equal pictures.
uint32_t Hash(uint32_t value);
uint32_t Hash(std::string_view text);

// Smooth noise between 0 and 1 that changes over a distance of 1.
float Noise(glm::vec2 at, uint32_t seed);
// Noise of several sizes on top of each other, for natural surfaces.
float Rough(glm::vec2 at, uint32_t seed, int octaves = 5);

// Random numbers in a fixed order.
class Dice {
  public:
    explicit Dice(uint32_t seed) : _state(seed) {}
    // A random number from 0 up to 1.
    float Roll() { return float(Hash(_state++) >> 8) / float(1 << 24); }
    float Roll(float from, float to) { return from + (to - from) * Roll(); }

  private:
    uint32_t _state;
};

}  // namespace art
