#include "engine/data/Hash128.h"

#include <fmt/format.h>

#include <charconv>

namespace engine {
namespace {

bool ReadDigits(std::string_view digits, uint64_t& number) {
    const char* end = digits.data() + digits.size();
    return std::from_chars(digits.data(), end, number, 16).ptr == end;
}

}  // namespace

std::optional<Hash128> Hash128::Parse(std::string_view text) {
    Hash128 hash;
    const bool isHash = text.size() == 32 && ReadDigits(text.substr(0, 16), hash.High) &&
                        ReadDigits(text.substr(16), hash.Low);
    return isHash ? std::optional(hash) : std::nullopt;
}

std::string Hash128::ToString() const { return fmt::format("{:016x}{:016x}", High, Low); }

}  // namespace engine
