/*
 * Draws numbers from one Mersenne Twister that Int and Float share, so a call of either changes
 * what the next one gets; Secret asks OpenSSL instead.
 */
#include "engine/data/Random.h"

#include "engine/core/Log.h"

#include <openssl/rand.h>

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
    // The upper 53 bits of a draw fit a double exactly. Dividing by the largest such number, not
    // by 2^53, lets the part reach 1 and so include max.
    constexpr double steps = (uint64_t{1} << 53) - 1;
    const double part = static_cast<double>(Source()() >> 11) / steps;
    return static_cast<float>(min + (double{max} - min) * part);
}

void Seed(uint64_t seed) { Source().seed(seed); }

std::string Secret(size_t bytes) {
    static constexpr char Digits[] = "0123456789abcdef";
    std::string raw(bytes, '\0');
    Check(RAND_bytes(reinterpret_cast<unsigned char*>(raw.data()), static_cast<int>(bytes)) == 1,
          "The system gives no random bytes");
    std::string text;
    for (const char byte : raw) {
        text += Digits[static_cast<unsigned char>(byte) >> 4];
        text += Digits[static_cast<unsigned char>(byte) & 15];
    }
    return text;
}

}  // namespace engine::Random
