/*
 * Checks regular expression search and replacement on UTF-8 text, on raw bytes and with a
 * callback. A faulty expression throws when the Pattern is built, whereas a search that takes too
 * long is logged and reported as no result.
 */
#include "engine/core/Log.h"
#include "engine/data/Pattern.h"
#include "support/ExpectedLog.h"

#include <gtest/gtest.h>

using engine::Pattern;

namespace {

TEST(Pattern, Replaces) {
    struct Case {
        const char *Expression, *Text, *Replacement, *Result;
    };
    // A dot matches \r but not \n, and $ matches at the very end alone, so "b\nb\n" stays
    // unchanged. In "w$4$" the group that does not exist becomes nothing and the lone $ stays.
    // Empty matches step by character, so ë is never split.
    const Case cases[] = {
        {"(\\d)([a-zA-Z])", "1.99EUR", "$1 $2", "1.99 EUR"},
        {"[-\\+]\\d(?![^<]*>)", "+1 <size=+5>-2", "<b>$0</b>", "<b>+1</b> <size=+5><b>-2</b>"},
        {"(^|\\n)(\\W?\\w)", "one\ntwo", "$1[$2]", "[o]ne\n[t]wo"},
        {"(?<=.{4})\\s", "ab cd ef", "_", "ab cd_ef"},
        {"<.*?>", "<i>a</i>", "", "a"},
        {"\"(.|\\n)*?\"", "\"a\nb\" c \"d\"", "q", "q c q"},
        {"a.b", "a\nb a\rb", "x", "a\nb x"},
        {"b$", "b\nb\n", "x", "b\nb\n"},
        {"\\w+", "Zoë 龍", "w$4$", "w$ w$"},
        {"x*", "aëx", "-", "-a-ë--"},
        {"b",
         "a\xFF"
         "b",
         "c",
         "a\xFF"
         "c"},
        {"a", "", "b", ""},
    };
    for (const Case& expected : cases)
        EXPECT_EQ(Pattern(expected.Expression).Replace(expected.Text, expected.Replacement), expected.Result)
            << expected.Expression;
}

TEST(Pattern, OfBytesMatchesInvalidUtf8) {
    EXPECT_EQ(Pattern("a[^.]*", Pattern::Of::Bytes).ReplaceAll("a\xFF\xC3.", "x"), "x.");
}

TEST(Pattern, FindsWithGroups) {
    const Pattern pattern("(\\w+)=(\\d+)?");
    const std::string text = "ä=1, b=, c";
    const auto matches = pattern.FindAll(text);
    ASSERT_EQ(matches.size(), 2u);
    EXPECT_EQ(matches[0][1], "ä");
    // Positions count bytes: ä takes two, which puts b at 6.
    EXPECT_EQ(matches[1].Start(), 6u);
    EXPECT_EQ(matches[1][0], "b=");
    // A group that took no part in the match reads as empty.
    EXPECT_EQ(matches[1][2], "");
    EXPECT_FALSE(pattern.IsIn("c"));
    EXPECT_FALSE(Pattern("a").Find("a", 2));
    // Text from the callback is inserted as it is, so "$1" is not expanded.
    EXPECT_EQ(pattern.Replace(text, [](const auto& match) { return std::string(match[2]) + "$1"; }),
              "1$1, $1, c");
}

TEST(Pattern, AFaultyExpressionFailsAndAnEndlessSearchGivesUp) {
    EXPECT_THROW(Pattern("(a"), engine::Fault);
    // The nested repeats can split 40 letters in about 2^39 ways, and the final b makes each of
    // them fail.
    const std::string endless = std::string(40, 'a') + "b";
    EXPECT_FALSE(Pattern("(a+)+$").IsIn(endless));
    EXPECT_EQ(Pattern("(a+)+$").ReplaceAll(endless, ""), std::nullopt);
    EXPECT_TRUE(ExpectedLog::Has("a pattern gave up"));
}

}  // namespace
