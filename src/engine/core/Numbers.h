#pragma once
#include <charconv>
#include <optional>
#include <string_view>
#include <system_error>
#include <vector>

namespace engine {

// Reads the whole text as a number of this type. None if any part of the text is something else.
template <class Number>
std::optional<Number> ParseNumber(std::string_view text, auto... base) {
    Number number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number, base...);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

// Small helpers for authored values that are lists of numbers or words.
std::string_view TrimText(std::string_view text);
std::vector<std::string_view> SplitText(std::string_view text,
                                        char separator);  // trimmed parts; an empty list for a blank text
std::optional<std::vector<float>> ParseNumbers(std::string_view text);  // separated by blanks
bool ReadNumbers(std::string_view text, float* numbers, int count);     // false unless there are `count`

}  // namespace engine
