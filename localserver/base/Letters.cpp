#include "base/Letters.h"

#include <unicode/brkiter.h>
#include <unicode/utext.h>

#include <memory>
#include <stdexcept>

namespace {

constexpr int LongestLetter = 16;
// A text with more bytes than this for each allowed letter is too long, and is not counted. A Devanagari
// letter can have 12 bytes, a flag has 8. A family emoji has 25: a text of such emojis alone can have fewer
// than half of the allowed letters.
constexpr std::size_t BytesOfLetter = 12;

// Calls `next` with the end of each letter, in bytes, until it returns false.
template <class Next>
void ForEach(std::string_view text, Next next) {
    UErrorCode error = U_ZERO_ERROR;
    const std::unique_ptr<UText, UText* (*)(UText*)> bytes(
        utext_openUTF8(nullptr, text.data(), std::int64_t(text.size()), &error), utext_close);
    const std::unique_ptr<icu::BreakIterator> letters(
        icu::BreakIterator::createCharacterInstance(icu::Locale::getRoot(), error));
    if (U_SUCCESS(error)) letters->setText(bytes.get(), error);
    if (U_FAILURE(error)) throw std::runtime_error("The rules of letters are not available");
    std::size_t at = 0;
    for (int end = letters->next(); end != icu::BreakIterator::DONE; end = letters->next())
        for (int length = 0; at < std::size_t(end);) {
            do ++at;
            while (at < std::size_t(end) && (text[at] & 0xC0) == 0x80);
            if ((++length % LongestLetter == 0 || at == std::size_t(end)) && !next(at)) return;
        }
}

}  // namespace

std::size_t Letters::Count(std::string_view text) {
    std::size_t count = 0;
    ForEach(text, [&](std::size_t) { return ++count > 0; });
    return count;
}

bool Letters::AreAtMost(std::size_t most, std::string_view text) {
    return text.size() <= most || (text.size() <= most * BytesOfLetter && Count(text) <= most);
}

std::string Letters::First(std::string_view text, std::size_t count) {
    std::size_t end = 0;
    if (count > 0)
        ForEach(text, [&](std::size_t letter) {
            end = letter;
            return --count > 0;
        });
    return std::string(text.substr(0, end));
}
