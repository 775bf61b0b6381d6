/*
 * Splits authored text into parts and reads lists of numbers from it. The parts are views into the
 * caller's text, so they are valid only as long as that text is. Malformed input is reported by
 * the result, not by an exception.
 */
#include "engine/core/Numbers.h"

#include <algorithm>
#include <cctype>
#include <charconv>

namespace engine {

std::string_view TrimText(std::string_view text) {
    while (!text.empty() && std::isspace(static_cast<unsigned char>(text.front()))) text.remove_prefix(1);
    while (!text.empty() && std::isspace(static_cast<unsigned char>(text.back()))) text.remove_suffix(1);
    return text;
}

std::vector<std::string_view> SplitText(std::string_view text, char separator) {
    std::vector<std::string_view> parts;
    if (TrimText(text).empty()) return parts;
    // With <=, a separator at the end still yields a last, empty part: "1," gives "1" and "".
    for (size_t start = 0; start <= text.size();) {
        const size_t end = std::min(text.find(separator, start), text.size());
        parts.push_back(TrimText(text.substr(start, end - start)));
        start = end + 1;
    }
    return parts;
}

std::optional<std::vector<float>> ParseNumbers(std::string_view text) {
    std::vector<float> numbers;
    for (text = TrimText(text); !text.empty(); text = TrimText(text)) {
        float number = 0;
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
        if (error != std::errc()) return {};
        text.remove_prefix(static_cast<size_t>(end - text.data()));
        // A number must end at a blank or at the end of the text, so "1.5x" and "1,2" are refused.
        if (!text.empty() && !std::isspace(static_cast<unsigned char>(text.front()))) return {};
        numbers.push_back(number);
    }
    return numbers;
}

bool ReadNumbers(std::string_view text, float* numbers, int count) {
    const auto read = ParseNumbers(text);
    // Both checks come before the copy, so the caller's numbers stay untouched on failure.
    if (!read || read->size() != static_cast<size_t>(count)) return false;
    std::copy(read->begin(), read->end(), numbers);
    return true;
}

}  // namespace engine
