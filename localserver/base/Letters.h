#pragma once
#include <cstddef>
#include <string>
#include <string_view>

// Counts letters as people see them: a flag, a family or an accented letter is one. A letter has at most 16
// characters, so that a number of letters limits the size of a text. The client's text fields count in the
// same way.
namespace Letters {

std::size_t Count(std::string_view text);
// Whether the text has at most `most` letters. Texts above 12 bytes a letter are refused without counting.
bool AreAtMost(std::size_t most, std::string_view text);
std::string First(std::string_view text, std::size_t count);  // the text's first `count` letters

}  // namespace Letters
