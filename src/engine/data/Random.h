#pragma once
#include <cstddef>
#include <cstdint>
#include <string>

// Random numbers for the main thread. Only particles have generators of their own.
namespace engine::Random {

int Int(int min, int max);          // from min to max - 1; min if max is not larger
float Float(float min, float max);  // from min to max, both included
// For tests: the same seed gives the same numbers. Without a seed, every run differs.
void Seed(uint64_t seed);
// Hexadecimal digits, two a byte, from the system's secure source; Seed does not change them.
std::string Secret(size_t bytes);

}  // namespace engine::Random
