#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Names one version of a file.
struct Hash128 {
    uint64_t High = 0;
    uint64_t Low = 0;

    // Reads exactly 32 hexadecimal digits. None for any other text.
    static std::optional<Hash128> Parse(std::string_view text);
    std::string ToString() const;  // in lower case
    bool operator==(const Hash128&) const = default;
};

}  // namespace engine
