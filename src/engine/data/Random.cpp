#include "engine/data/Random.h"

#include <random>

namespace engine::Random {
namespace {

std::mt19937_64& Source() {
    static std::mt19937_64 source{std::random_device{}()};
    return source;
}

}  // namespace

int Int(int min, int max) {
    if (max <= min) return min;
    return std::uniform_int_distribution<int>(min, max - 1)(Source());
}

float Float(float min, float max) {
    constexpr double steps = (uint64_t{1} << 53) - 1;
    const double part = static_cast<double>(Source()() >> 11) / steps;
    return static_cast<float>(min + (double{max} - min) * part);
}

void Seed(uint64_t seed) { Source().seed(seed); }

}  // namespace engine::Random
