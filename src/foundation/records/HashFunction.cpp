/*
 * Hashes whole numbers or bytes to 32 bits and maps the result onto a range. The overloads for two
 * and three numbers pack them into an array for the virtual span version, which XXHash implements
 * by writing them out as bytes. Hash arithmetic is unsigned, so overflow wraps in a defined way. A
 * changed constant, rotation or order of steps would change the values derived from it.
 */
#include "foundation/records/HashFunction.h"

#include <array>
#include <bit>
#include <cstring>

namespace {

constexpr uint32_t PRIME32_1 = 2654435761u, PRIME32_2 = 2246822519u, PRIME32_3 = 3266489917u,
                   PRIME32_4 = 668265263u, PRIME32_5 = 374761393u;

// Building the word from single bytes gives the same result whatever the device's byte order, and
// needs no alignment.
uint32_t Word(const uint8_t* bytes) {
    return bytes[0] | static_cast<uint32_t>(bytes[1]) << 8 | static_cast<uint32_t>(bytes[2]) << 16 |
           static_cast<uint32_t>(bytes[3]) << 24;
}

uint32_t CalcSubHash(uint32_t value, uint32_t word) {
    return std::rotl(value + word * PRIME32_2, 13) * PRIME32_1;
}

}  // namespace

uint32_t HashFunction::GetHash(int32_t x, int32_t y) const { return GetHash(std::array{x, y}); }
uint32_t HashFunction::GetHash(int32_t x, int32_t y, int32_t z) const { return GetHash(std::array{x, y, z}); }

// The largest hashes round up to 2^32 as a float, which is how exactly 1 can come out.
float HashFunction::ToValue(uint32_t hash) { return static_cast<float>(hash) * 0x1p-32f; }

int32_t HashFunction::ToRange(int32_t min, int32_t max, uint32_t hash) {
    // Subtracting as unsigned avoids signed overflow. With min 5, max 8 and hash 10, the span is
    // 3, the rest 1 and the result 6.
    const auto span = static_cast<int32_t>(static_cast<uint32_t>(max) - static_cast<uint32_t>(min));
    // A span of 0 must leave here, since the remainder below would divide by zero.
    if (span == 0) return min;
    const int64_t rest = static_cast<int64_t>(hash) % static_cast<int64_t>(span);
    return static_cast<int32_t>(static_cast<uint32_t>(min) + static_cast<uint32_t>(rest));
}

float HashFunction::ToRange(float min, float max, uint32_t hash) {
    const float stretched = (max - min) * static_cast<float>(hash);
    const float scaled = stretched * 0x1p-32f;
    return scaled + min;
}

uint32_t XXHash::GetHash(std::span<const int32_t> data) const {
    std::vector<uint8_t> bytes(data.size() * 4);
    for (size_t i = 0; i < data.size(); ++i)
        for (size_t b = 0; b < 4; ++b)
            bytes[i * 4 + b] = static_cast<uint8_t>(static_cast<uint32_t>(data[i]) >> (8 * b));
    return GetHash(std::span<const uint8_t>(bytes));
}

uint32_t XXHash::GetHash(std::span<const uint8_t> bytes) const {
    const uint8_t* at = bytes.data();
    size_t left = bytes.size();
    uint32_t hash = _seed + PRIME32_5;
    // Only whole blocks of 16 bytes use the four lanes. Up to three numbers make at most 12 bytes,
    // so they start from the seed alone.
    if (left >= 16) {
        uint32_t a = _seed + PRIME32_1 + PRIME32_2, b = _seed + PRIME32_2, c = _seed, d = _seed - PRIME32_1;
        for (; left >= 16; at += 16, left -= 16) {
            a = CalcSubHash(a, Word(at));
            b = CalcSubHash(b, Word(at + 4));
            c = CalcSubHash(c, Word(at + 8));
            d = CalcSubHash(d, Word(at + 12));
        }
        hash = std::rotl(a, 1) + std::rotl(b, 7) + std::rotl(c, 12) + std::rotl(d, 18);
    }
    // This adds the full length, not what is left after the blocks.
    hash += static_cast<uint32_t>(bytes.size());
    // The tail goes by words, then by single bytes: 23 bytes are one block, one word and three
    // bytes.
    for (; left >= 4; at += 4, left -= 4) hash = std::rotl(hash + Word(at) * PRIME32_3, 17) * PRIME32_4;
    for (; left > 0; ++at, --left) hash = std::rotl(hash + *at * PRIME32_5, 11) * PRIME32_1;
    hash = (hash ^ hash >> 15) * PRIME32_2;
    hash = (hash ^ hash >> 13) * PRIME32_3;
    return hash ^ hash >> 16;
}
