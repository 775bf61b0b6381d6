#include "base/Names.h"

#include <algorithm>
#include <array>
#include <cctype>

namespace {

constexpr std::array<std::string_view, 25> Blanks{
    " ",      "\t",     "\n",     "\v",     "\f",     "\r",     "\xC2\x85", "\u00A0", "\u1680",
    "\u2000", "\u2001", "\u2002", "\u2003", "\u2004", "\u2005", "\u2006",   "\u2007", "\u2008",
    "\u2009", "\u200A", "\u2028", "\u2029", "\u202F", "\u205F", "\u3000"};

// Bytes of the blank at the beginning of the text; 0 without one.
std::size_t BlankOf(std::string_view text) {
    if (text.empty() || (text.front() > ' ' && text.front() <= '~')) return 0;
    const auto blank = std::ranges::find_if(Blanks, [&](const auto one) { return text.starts_with(one); });
    return blank == Blanks.end() ? 0 : blank->size();
}

bool TakeBlanks(std::string_view& text) {
    const std::size_t before = text.size();
    while (const std::size_t size = BlankOf(text)) text.remove_prefix(size);
    return text.size() < before;
}

// Takes the next letter off the text: one ' ' for a run of blanks, 0 at the end or when only blanks are left.
char Next(std::string_view& text) {
    if (TakeBlanks(text) && !text.empty()) return ' ';
    if (text.empty()) return 0;
    const char letter = text.front();
    text.remove_prefix(1);
    return letter;
}

char Lower(char letter) { return char(std::tolower(static_cast<unsigned char>(letter))); }

// The letter as it looks: in the game's fonts I, l and 1 are the same, and so are O and 0.
char Shape(char letter) {
    if (letter == 'I' || letter == '1') return 'l';
    return letter == '0' ? 'o' : Lower(letter);
}

}  // namespace

namespace Names {

std::string Tidy(std::string_view text) {
    std::string tidy;
    TakeBlanks(text);
    for (char letter = Next(text); letter != 0; letter = Next(text)) tidy += letter;
    return tidy;
}

std::string Trim(std::string_view text) {
    TakeBlanks(text);
    const auto isLast = [&](const auto blank) { return text.ends_with(blank); };
    for (auto last = Blanks.begin(); (last = std::ranges::find_if(Blanks, isLast)) != Blanks.end();)
        text.remove_suffix(last->size());
    return std::string(text);
}

bool AreSame(std::string_view name, std::string_view other) {
    TakeBlanks(name);
    TakeBlanks(other);
    for (bool isRead = true, isSeen = true;;) {
        const char letter = Next(name), one = Next(other);
        isRead = isRead && Lower(letter) == Lower(one);
        isSeen = isSeen && Shape(letter) == Shape(one);
        if (!isRead && !isSeen) return false;
        if (letter == 0) return true;
    }
}

bool SoundsLikeServer(std::string_view name) {
    std::string letters = Tidy(name);
    std::erase(letters, ' ');
    return AreSame(letters.substr(0, OfServer.size()), OfServer);
}

}  // namespace Names
