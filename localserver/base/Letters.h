#pragma once
#include <cstddef>
#include <string>
#include <string_view>

// Texts are as long as people see them: a flag, a family, a letter with its marks are one letter each. One
// has 16 characters at the most, so that a number of them limits a text. The fields of the client count the
// same way.
namespace Letters {

std::size_t Count(std::string_view text);
// Whether a text that somebody sends has no more letters than that. Some of them may take many bytes, but not
// all: whatever is too large for so many is not even counted.
bool AreAtMost(std::size_t most, std::string_view text);
std::string First(std::string_view text, std::size_t count);  // whole ones

}  // namespace Letters
