#pragma once
#include <cstddef>
#include <string>
#include <string_view>

// Counts letters as people see them: a flag, a family emoji or an accented letter is one. After 16 characters
// a new letter begins, so that a number of letters limits the size of a text. The client's text fields count
// in the same way.
namespace Letters {

std::size_t Count(std::string_view text);
// Whether the text has at most `most` letters. Texts of more than 12 * `most` bytes are refused without
// counting.
bool AreAtMost(std::size_t most, std::string_view text);
std::string First(std::string_view text, std::size_t count);  // the text's first `count` letters

}  // namespace Letters
