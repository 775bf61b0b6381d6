/*
 * Reads and writes UTF-8 one code point at a time with ICU's macros. Next decodes and reports a
 * broken sequence as a negative number, which TakeCharacter turns into U+FFFD. AppendCharacter
 * does the same for values that UTF-8 can't hold, so text that passes through both comes out
 * valid. The conversions, the repair and the case mapping are loops over these two.
 */
#include "engine/data/Unicode.h"

#include <unicode/uchar.h>
#include <unicode/utf16.h>
#include <unicode/utf8.h>

#include <algorithm>
#include <array>
#include <cstdint>
#include <cstring>

namespace engine {
namespace {

constexpr char32_t Replacement = 0xFFFD;

// Returns the character at `offset` and moves the offset behind it. Below 0: a broken sequence.
UChar32 Next(std::string_view text, size_t& offset) {
    UChar32 character = 0;
    // Moves on by at least one byte even in a broken sequence, so loops over a text come to an
    // end.
    U8_NEXT(text.data(), offset, text.size(), character);
    return character;
}

// Most characters have one byte: IsUtf8 passes 32 of them at once.
constexpr size_t Block = 32;

// Bytes outside ASCII have their top bit set, and the mask tests that bit in all 32 at once. The
// caller makes sure that 32 bytes are there; memcpy allows any alignment.
bool IsPlainBlock(const char* letters) {
    std::array<uint64_t, Block / 8> words{};
    std::memcpy(words.data(), letters, Block);
    return ((words[0] | words[1] | words[2] | words[3]) & 0x8080808080808080) == 0;
}

std::string MapCharacters(std::string_view text, char32_t (*map)(char32_t)) {
    std::string result;
    result.reserve(text.size());
    while (!text.empty()) AppendCharacter(result, map(TakeCharacter(text)));
    return result;
}

}  // namespace

bool IsUtf8(std::string_view text) {
    for (size_t offset = 0; offset < text.size();) {
        // The offset is at the start of a character here: a plain block holds only whole ones, and
        // Next stops behind one.
        if (offset + Block <= text.size() && IsPlainBlock(text.data() + offset))
            offset += Block;
        else if (Next(text, offset) < 0)
            return false;
    }
    return true;
}

// Decoding and encoding again is the repair: a lone byte FF between "a" and "b" becomes the three
// bytes of U+FFFD.
std::string RepairUtf8(std::string_view text) {
    return MapCharacters(text, [](char32_t character) { return character; });
}

char32_t TakeCharacter(std::string_view& text) {
    size_t offset = 0;
    const UChar32 character = Next(text, offset);
    text.remove_prefix(offset);
    return character < 0 ? Replacement : static_cast<char32_t>(character);
}

void AppendCharacter(std::string& text, char32_t character) {
    // Surrogates and values above 10FFFF are replaced. Noncharacters such as U+FFFE are valid in
    // UTF-8 and stay. The macro below checks nothing itself.
    if (!U_IS_UNICODE_CHAR(character) && !U_IS_UNICODE_NONCHAR(character)) character = Replacement;
    char bytes[U8_MAX_LENGTH];
    size_t length = 0;
    U8_APPEND_UNSAFE(bytes, length, character);
    text.append(bytes, length);
}

size_t TextLength(std::string_view text) {
    size_t length = 0;
    for (size_t offset = 0; offset < text.size(); ++length) Next(text, offset);
    return length;
}

std::string Substring(std::string_view text, size_t start, size_t length) {
    std::string result;
    // Characters differ in length, so the start can only be found by walking from the beginning.
    for (size_t i = 0; i < start && !text.empty(); ++i) TakeCharacter(text);
    for (size_t i = 0; i < length && !text.empty(); ++i) AppendCharacter(result, TakeCharacter(text));
    return result;
}

std::u16string ToUtf16(std::string_view text) {
    std::u16string units;
    // Enough for any text: a character of up to three bytes takes one unit, one of four bytes
    // takes two.
    units.reserve(text.size());
    while (!text.empty()) {
        const char32_t character = TakeCharacter(text);
        if (U16_LENGTH(character) == 2) {
            units += static_cast<char16_t>(U16_LEAD(character));
            units += static_cast<char16_t>(U16_TRAIL(character));
        } else {
            units += static_cast<char16_t>(character);
        }
    }
    return units;
}

std::string FromUtf16(std::u16string_view text) {
    std::string result;
    result.reserve(text.size());
    for (size_t offset = 0; offset < text.size();) {
        char32_t character = 0;
        // A surrogate without its partner comes out as itself, and AppendCharacter makes it
        // U+FFFD.
        U16_NEXT(text.data(), offset, text.size(), character);
        AppendCharacter(result, character);
    }
    return result;
}

// Maps one character to one, so "ß" stays "ß" and does not become "SS".
char32_t ToUpper(char32_t character) {
    return static_cast<char32_t>(u_toupper(static_cast<UChar32>(character)));
}
char32_t ToLower(char32_t character) {
    return static_cast<char32_t>(u_tolower(static_cast<UChar32>(character)));
}
std::string ToUpper(std::string_view text) { return MapCharacters(text, ToUpper); }
std::string ToLower(std::string_view text) { return MapCharacters(text, ToLower); }

// Compares bytes, so letters beyond ASCII must be the same: "Ä" and "ä" differ.
bool IsSameWord(std::string_view a, std::string_view b) {
    const auto small = [](char letter) {
        return letter >= 'A' && letter <= 'Z' ? letter + ('a' - 'A') : letter;
    };
    return std::ranges::equal(a, b, {}, small, small);
}

}  // namespace engine
