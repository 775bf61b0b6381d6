#include "engine/render/Sum.h"

#include <algorithm>
#include <cstring>

namespace engine {

void Sum::AddBytes(std::span<const std::byte> bytes) {
    const auto mix = [this](uint64_t word) {
        _value ^= word;
        // Mixes before and after the product: a changed highest bit, such as a sign, has to reach all others.
        _value = (_value ^ _value >> 32) * 0x9e3779b97f4a7c15;
        _value ^= _value >> 29;
    };
    mix(bytes.size() + 1);
    for (size_t at = 0; at < bytes.size(); at += sizeof(uint64_t)) {
        uint64_t word = 0;
        std::memcpy(&word, bytes.data() + at, std::min(sizeof word, bytes.size() - at));
        mix(word);
    }
}

uint64_t NewVersion() {
    static uint64_t last = 0;
    return ++last;
}

}  // namespace engine
