#pragma once
#include <optional>
#include <string_view>
#include <vector>

namespace engine {

// Small helpers for authored values that are lists of numbers or words.
std::string_view TrimText(std::string_view text);
std::vector<std::string_view> SplitText(std::string_view text,
                                        char separator);                // trimmed; none from blank text
std::optional<std::vector<float>> ParseNumbers(std::string_view text);  // separated by blanks
bool ReadNumbers(std::string_view text, float* numbers, int count);     // false unless there are so many

}  // namespace engine
