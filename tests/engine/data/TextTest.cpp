/*
 * Checks text handling that counts characters rather than bytes, converts to and from UTF-16,
 * repairs invalid UTF-8 and sorts names for display.
 */
#include "engine/data/NameOrder.h"
#include "engine/data/Unicode.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <vector>

namespace {

TEST(Unicode, CountsAndCutsCharacters) {
    const std::string name = "Zoë龍🐉!";
    // The dragon emoji takes four bytes in UTF-8 and two units in UTF-16 but counts as one
    // character.
    EXPECT_EQ(engine::TextLength(name), 6u);
    EXPECT_EQ(engine::Substring(name, 2, 3), "ë龍🐉");
    EXPECT_EQ(engine::Substring(name, 5), "!");
    // A start beyond the end gives empty text and is no error.
    EXPECT_EQ(engine::Substring(name, 9), "");
    EXPECT_EQ(engine::ToUpper("zoë ß σ"), "ZOË ß Σ");
    EXPECT_EQ(engine::ToLower("ZOË İ"), "zoë i");
}

TEST(Unicode, ConvertsToUtf16AndBack) {
    EXPECT_EQ(engine::ToUtf16("aë🐉"), u"aë🐉");
    EXPECT_EQ(engine::FromUtf16(u"aë🐉"), "aë🐉");
    // 0xD83D is the first half of a surrogate pair; as no second half follows, it becomes U+FFFD.
    // The 0 ends the text.
    const char16_t half[] = {u'a', 0xD83D, u'b', 0};
    EXPECT_EQ(engine::FromUtf16(half), "a\uFFFDb");
}

TEST(Unicode, BadBytesAreReplaced) {
    struct Case {
        std::string_view Text, Repaired;
    };
    const Case cases[] = {
        {"a\xFFz", "a\uFFFDz"},                            // this byte never occurs in UTF-8
        {"a\xE9\xBE", "a\uFFFD"},                          // cut short
        {"\xC0\xAFz", "\uFFFD\uFFFDz"},                    // a longer form of "/"
        {"\xED\xA0\x80z", "\uFFFD\uFFFD\uFFFDz"},          // half of a surrogate pair
        {"\xF4\x90\x80\x80", "\uFFFD\uFFFD\uFFFD\uFFFD"},  // beyond the last character
    };
    for (const auto& [text, repaired] : cases) {
        EXPECT_FALSE(engine::IsUtf8(text));
        EXPECT_EQ(engine::RepairUtf8(text), repaired);
        // Malformed text already counts as many characters as its repaired form, so lengths agree
        // before and after the repair.
        EXPECT_EQ(engine::TextLength(text), engine::TextLength(repaired));
        EXPECT_EQ(engine::FromUtf16(engine::ToUtf16(text)), repaired);
    }
}

TEST(NameOrder, SortsByLetterThenAccentThenCase) {
    // Accent and case decide only between equal letters, so "Änt" still precedes "anthem". Digits
    // compare one by one, which puts "10" before "2".
    const std::vector<std::string> sorted = {"",       "10",  "2",     "ant",   "Ant",   "Änt",
                                             "anthem", "bee", "Étude", "zebra", "Ωmega", "龍"};
    std::vector<std::string> names = sorted;
    std::ranges::reverse(names);
    std::ranges::sort(names, engine::NameOrder());
    EXPECT_EQ(names, sorted);
    EXPECT_EQ(engine::CompareNames("bolt", "bolt"), 0);
}

}  // namespace
