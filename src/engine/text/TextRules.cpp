/*
 * Works out where lines may end, which characters form one letter and which way text runs, with
 * ICU and FriBidi. Break lists have one entry per char32_t, so ICU's UTF-16 positions are counted
 * back into character indices. Lines and letters share that scan and differ in the iterator they
 * pass to it. The iterators are static and hold the text being scanned, so two threads must not
 * search for breaks at once.
 */
#include "engine/text/TextRules.h"

#include "engine/core/Log.h"
#include "engine/data/Unicode.h"
#include "engine/text/TextTags.h"

#include <fribidi.h>
#include <unicode/brkiter.h>
#include <unicode/uchar.h>

#include <algorithm>
#include <memory>

namespace engine {
namespace {

constexpr char32_t Joiner = 0x200D;
constexpr int LongestLetter = 16;

using Breaker = std::unique_ptr<icu::BreakIterator>;

Breaker MakeBreaker(icu::BreakIterator* (*make)(const icu::Locale&, UErrorCode&)) {
    UErrorCode error = U_ZERO_ERROR;
    Breaker breaker(make(icu::Locale::getRoot(), error));
    Check(U_SUCCESS(error) && breaker, "the rules of lines and letters are not available");
    return breaker;
}

// True for each character before a break.
std::vector<bool> FindEnds(icu::BreakIterator& breaker, const std::u32string& text) {
    std::vector<bool> ends(text.size());
    icu::UnicodeString units = icu::UnicodeString::fromUTF32(reinterpret_cast<const UChar32*>(text.data()),
                                                             static_cast<int32_t>(text.size()));
    // Treats a picture as a letter: no line ends between a picture and a number beside it.
    for (int32_t i = 0; i < units.length(); ++i)
        if (units[i] == TextSprite::Mark) units.setCharAt(i, 'x');
    // ICU keeps a reference to this string, so the marks are replaced before the call, and the
    // string must outlive the loop below.
    breaker.setText(units);
    size_t character = 0;
    int32_t unit = 0;
    for (int32_t next = breaker.next(); next != icu::BreakIterator::DONE; next = breaker.next()) {
        // Characters above 0xFFFF take two units. For an emoji followed by "a", the break at unit
        // 2 sets ends[0] and the one at 3 sets ends[1].
        for (; unit < next && character < text.size(); ++character) unit += text[character] > 0xFFFF ? 2 : 1;
        if (character > 0) ends[character - 1] = true;
    }
    return ends;
}

// Broad ranges that may take in other characters, too: they just tell FindDirections whether
// FriBidi has to run.
bool RunsFromTheRight(char32_t c) {
    return (c >= 0x0590 && c < 0x0900) || (c >= 0xFB1D && c < 0xFE00) || (c >= 0xFE70 && c < 0xFEFF) ||
           (c >= 0x10800 && c < 0x11000) || (c >= 0x1E800 && c < 0x1F000);
}

}  // namespace

std::u32string ToCharacters(std::string_view text) {
    std::u32string characters;
    while (!text.empty()) characters += TakeCharacter(text);
    return characters;
}

std::string ToText(std::u32string_view characters) {
    std::string text;
    for (const char32_t character : characters) AppendCharacter(text, character);
    return text;
}

bool IsBlank(char32_t character) { return character == ' ' || character == '\t' || character == 0x3000; }

bool IsUnseen(char32_t character) {
    if (character >= 0x1F3FB && character <= 0x1F3FF) return true;  // shades of skin: our emoji ignore them
    // U+00AD, the soft hyphen, is the lowest character with this property, so lower ones skip the
    // lookup.
    return character >= 0x00AD &&
           u_hasBinaryProperty(static_cast<UChar32>(character), UCHAR_DEFAULT_IGNORABLE_CODE_POINT);
}

bool JoinsPrevious(char32_t character, char32_t previous) {
    if (character < 0x0300) return false;
    const auto mark = U_GET_GC_MASK(static_cast<UChar32>(character)) & U_GC_M_MASK;
    return mark != 0 || previous == Joiner || IsUnseen(character);
}

std::vector<bool> FindBreaks(const std::u32string& text) {
    static const Breaker breaker = MakeBreaker(icu::BreakIterator::createLineInstance);
    return FindEnds(*breaker, text);
}

std::vector<bool> FindLetters(const std::u32string& text) {
    static const Breaker breaker = MakeBreaker(icu::BreakIterator::createCharacterInstance);
    std::vector<bool> ends = FindEnds(*breaker, text);
    int length = 0;
    // A letter of 40 characters is cut after 16 and 32.
    for (auto&& end : ends) {
        if (++length == LongestLetter) end = true;
        if (end) length = 0;
    }
    return ends;
}

TextDirections FindDirections(const std::u32string& text) {
    // This also catches an empty text, for which size() - 1 below would wrap around.
    if (std::none_of(text.begin(), text.end(), RunsFromTheRight)) return {};
    TextDirections directions;
    directions.Levels.resize(text.size());
    directions.Paragraphs.resize(text.size());
    std::vector<FriBidiChar> characters(text.begin(), text.end());
    for (size_t start = 0; start < text.size();) {
        // A line break belongs to the paragraph it ends: with a break at index 2, the next
        // paragraph starts at 3.
        const size_t end = std::min(text.find(U'\n', start), text.size() - 1) + 1;
        const auto length = static_cast<FriBidiStrIndex>(end - start);
        // ON lets FriBidi take the direction from the first strong character and write it back
        // here.
        FriBidiParType paragraph = FRIBIDI_PAR_ON;
        std::vector<FriBidiLevel> levels(end - start);
        // A result of 0 means failure; the empty lists then make the whole text count as running
        // from left to right.
        if (fribidi_log2vis(&characters[start], length, &paragraph, nullptr, nullptr, nullptr,
                            levels.data()) == 0)
            return {};
        std::copy(levels.begin(), levels.end(), directions.Levels.begin() + static_cast<ptrdiff_t>(start));
        std::fill_n(directions.Paragraphs.begin() + static_cast<ptrdiff_t>(start), end - start,
                    FRIBIDI_IS_RTL(paragraph) ? 1 : 0);
        start = end;
    }
    return directions;
}

}  // namespace engine
