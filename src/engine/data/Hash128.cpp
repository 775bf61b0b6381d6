/*
 * Converts between two 64-bit halves and 32 hexadecimal digits, high half first.
 */
#include "engine/data/Hash128.h"

#include "engine/core/Numbers.h"

#include <fmt/format.h>

namespace engine {

std::optional<Hash128> Hash128::Parse(std::string_view text) {
    if (text.size() != 32) return {};
    const auto high = ParseNumber<uint64_t>(text.substr(0, 16), 16),
               low = ParseNumber<uint64_t>(text.substr(16), 16);
    return high && low ? std::optional(Hash128{*high, *low}) : std::nullopt;
}

// Padding keeps leading zeros, without which Parse would refuse the length.
std::string Hash128::ToString() const { return fmt::format("{:016x}{:016x}", High, Low); }

}  // namespace engine
