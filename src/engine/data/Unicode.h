#pragma once
#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

// Texts are UTF-8 throughout. Each broken sequence of bytes reads as U+FFFD; no operation fails.
namespace engine {

bool IsUtf8(std::string_view text);
std::string RepairUtf8(std::string_view text);

// Takes the first character off the text, which must not be empty.
char32_t TakeCharacter(std::string_view& text);
void AppendCharacter(std::string& text, char32_t character);

// Characters here are code points, not bytes.
size_t TextLength(std::string_view text);
// The part that begins at character `start`; shorter if the text ends before.
std::string Substring(std::string_view text, size_t start, size_t length = std::string_view::npos);

std::u16string ToUtf16(std::string_view text);
std::string FromUtf16(std::u16string_view text);

// Replaces each character by exactly one, independent of the device's language.
char32_t ToUpper(char32_t character);
char32_t ToLower(char32_t character);
std::string ToUpper(std::string_view text);
std::string ToLower(std::string_view text);
// Equal but for the case of A to Z.
bool IsSameWord(std::string_view a, std::string_view b);

}  // namespace engine
