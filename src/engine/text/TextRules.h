#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// Rules for the scripts of the world, which hold for every type face.
namespace engine {

std::u32string ToCharacters(std::string_view text);
std::string ToText(std::u32string_view characters);

bool IsBlank(char32_t character);   // may hang over the end of a line
bool IsUnseen(char32_t character);  // shows nothing itself: joiners, directions, shades of skin
// True for accents and other characters that form one letter with the previous character.
bool JoinsPrevious(char32_t character, char32_t previous);

// True for each character after which a line may end.
std::vector<bool> FindBreaks(const std::u32string& text);
// True for the last character of each letter, as people count them: a flag, a family, a letter with its marks
// are one each. A letter has 16 characters at most: a limit in letters also limits the length of a text.
std::vector<bool> FindLetters(const std::u32string& text);

// Odd levels run from right to left, higher ones lie within lower ones. Both lists are empty for a text that
// only runs from left to right.
struct TextDirections {
    std::vector<uint8_t> Levels{};
    std::vector<uint8_t> Paragraphs{};  // the level of the paragraph that a character belongs to
};
TextDirections FindDirections(const std::u32string& text);

}  // namespace engine
