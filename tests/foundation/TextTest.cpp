/*
 * Calls the text helpers in Util and UtilString and compares most results with exact strings, so
 * that even a changed blank shows up. The last test goes further: it lays out a whole row of text
 * and compares positions, because a name can disturb its surroundings without changing the string
 * around it.
 */
#include "engine/text/Font.h"
#include "engine/text/TextLayout.h"
#include "foundation/text/Util.h"
#include "foundation/text/UtilString.h"
#include "support/ExpectedLog.h"

#include <gtest/gtest.h>

namespace {

using Util::TimeStringUnit;

TEST(Text, DurationsAreWrittenInEachStyle) {
    struct Case {
        int64_t Seconds;
        int Parts;
        const char* Separator;
        TimeStringUnit Style;
        const char* Text;
    };
    // Parts count from the largest unit that is not zero, and the rest is cut off, not rounded:
    // 200000 s are 2 days, 7 hours, 33 minutes and 20 seconds, of which two parts leave "2 days 7
    // hours". Long drops seconds, so 3599 gives "59 minutes" and 0 gives nothing, while None pads
    // to two digits.
    for (const Case& c : {
             Case{0, 2, " ", TimeStringUnit::Long, ""},
             {0, 2, " ", TimeStringUnit::None, "00 00"},
             {61, 2, " ", TimeStringUnit::Medium, "1 min 1 sec"},
             {3600, 2, " ", TimeStringUnit::Medium, "1 hou 0 min"},
             {3599, 2, " ", TimeStringUnit::Long, "59 minutes"},
             {86400, 2, " ", TimeStringUnit::None, "01 00 00"},
             {93784, 4, ", ", TimeStringUnit::Short, "1d, 2h, 3m, 4s"},
             {200000, 2, " ", TimeStringUnit::Long, "2 days 7 hours"},
             {3725, 10, ":", TimeStringUnit::None, "01:02:05"},
             {65, 10, ":", TimeStringUnit::None, "01:05"},
             {0, 10, ":", TimeStringUnit::None, "00:00"},
             {86405, 10, ":", TimeStringUnit::None, "01:00:00:05"},
         })
        EXPECT_EQ(Util::SecondsToString(c.Seconds, c.Parts, c.Separator, c.Style), c.Text) << c.Seconds;
    // Short times are rounded up to steps of 5 minutes, so 301 s become 10 min and 3599 s a full
    // hour. From 6 hours on the minutes are left out, and beyond 25 hours days are split off:
    // 90001 s are 1 day, 1 hour.
    for (const auto& [seconds, text] : {std::pair(0.f, "0 min"),
                                        {1.f, "5 min"},
                                        {300.f, "5 min"},
                                        {301.f, "10 min"},
                                        {3600.f, "1 hour, 0 min"},
                                        {3599.f, "1 hour, 0 min"},
                                        {6901.f, "2 hours, 0 min"},
                                        {21599.f, "6 hours"},
                                        {21600.f, "6 hours"},
                                        {90000.f, "25 hours"},
                                        {90001.f, "1 day, 1 hour"},
                                        {172800.f, "2 days, 0 hours"}})
        EXPECT_EQ(Util::SecondsToCrudeString(seconds), text) << seconds;
    // Timers without an end hold infinities.
    Util::SecondsToString(std::numeric_limits<float>::infinity(), 2, " ", TimeStringUnit::Long);
    // Neither result is compared: the calls have to return, since converting an infinite float
    // straight to an integer is undefined in C++.
    Util::SecondsToCrudeString(-std::numeric_limits<float>::infinity());
}

TEST(Text, NumbersAndHashesHaveTheirFixedForms) {
    EXPECT_EQ(Util::ToGUI(1234567), "1.234.567");
    EXPECT_EQ(Util::ToGUI(-1234), "-1.234");
    EXPECT_EQ(Util::ToModifier(0) + Util::ToModifier(-3), "+0-3");
    EXPECT_EQ(Util::ToInt(" +12 "), 12);
    EXPECT_EQ(Util::ToInt(""), 0);
    // Blanks around the number, a leading plus and an empty text are accepted, but a fraction, a
    // letter, a second sign or a value beyond 32 bits has to throw instead of giving a partial
    // number.
    for (const char* wrong : {"1.5", "x", "99999999999", "+-1"})
        EXPECT_THROW(Util::ToInt(wrong), engine::Fault) << wrong;
    EXPECT_EQ(UtilString::GetStableHashCode(""), 757602046);
    EXPECT_EQ(UtilString::GetStableHashCode("a"), -842352707);
    EXPECT_EQ(UtilString::GetStableHashCode("abc"), -320589142);
    EXPECT_EQ(Util::Md5Sum(""), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(Util::ToEpoch(Util::FromEpoch(1767225600)), 1767225600);
    EXPECT_EQ(Util::FromEpoch(INT64_MAX), engine::Clock::MaxDate);
}

TEST(Text, PairsAndLinesAreParsed) {
    std::string heard;
    Util::ProcessCSVPairs(
        "a=1;b;c=2=3", [&](auto key, auto value) { heard += std::string(key) + std::string(value) + " "; });
    EXPECT_EQ(heard, "a1 b0 c0 ");
    EXPECT_EQ(Util::GetLines("one\n# no\n/* no\nno\nno */\n// no\n\n two "),
              (std::vector<std::string>{"one", "two"}));
}

TEST(Text, ShufflingMovesEveryItemFromTheGivenIndexOn) {
    // One run could pass by luck: a plain shuffle of four items leaves none in place in 9 of 24
    // cases. Over 20 runs that chance falls to about 3 in a billion.
    for (int run = 0; run < 20; ++run) {
        std::vector<int> list{0, 1, 2, 3, 4};
        Util::Shuffle(list, 1);
        EXPECT_EQ(list[0], 0);
        for (int i = 1; i < 5; ++i) EXPECT_NE(list[static_cast<size_t>(i)], i);
    }
    EXPECT_EQ(Util::GetRandomItems(std::vector{1, 2, 3}, 5).size(), 3u);
}

TEST(Text, CardsAndDialoguesGetTheirMarkup) {
    EXPECT_EQ(UtilString::AddPossesiveS("James") + UtilString::AddPossesiveS("Anna"), "James'Anna's");
    EXPECT_EQ(UtilString::FormatPrice("5EUR"), "5 EUR");
    EXPECT_EQ(UtilString::StripTags("Bolt <b>(new)</b>\n"), "Bolt");
    EXPECT_EQ(Util::StripTags("Bolt <b>(new)</b>\n"), "Bolt (new) ");
    EXPECT_EQ(Util::ToRichText("a<s>b</s>\\nc", "30"), "a<size=-30>b</size>\nc");
    EXPECT_EQ(UtilString::CapitalParagraphs("once\nupon", 40, 20),
              "<size=+40>o</size>nce\n<size=+20>u</size>pon");
    EXPECT_EQ(UtilString::CardText("-2 NEG life"),
              "<nobr>-2</nobr> <sprite name=\"down\" color=#DB1616> life");
    EXPECT_EQ(UtilString::AllyCardText("\"Hi.\" RDam 5"),
              "<size=-10><line-height=115%><i>\"Hi.\"</i>\n</line-height></size><#1D1816><sprite "
              "name=\"ranged\" color=#DBC8BD>5");
    // Tags do not count towards the 18 characters: the second line has 22 with them and 15
    // without.
    EXPECT_EQ(UtilString::BreakText("a long line of <b>words</b> to break", 18, 3, 3, true),
              "a long line of\n <b>words</b> to break");
    EXPECT_EQ(UtilString::SplitBy("äöüß", 3), (std::vector<std::string>{"äöü", "ß"}));
    EXPECT_EQ(UtilString::InsertTextInString("one two three four", "\n"), "one two\nthree four");
}

// The text behind a player's name keeps its place and look, whatever the name contains.
TEST(Text, AForeignNameChangesNothingAroundIt) {
    const std::string end = " (#12)";
    const auto row = [&end](const std::string& name) {
        engine::TextFormat format;
        format.Font = engine::Font::Load("Lato");
        engine::TextLayout laid;
        laid.Arrange("<#DDC369>" + Util::Foreign(name) + "</color>" + end, format, {900, 100});
        return laid;
    };
    const engine::TextLayout plain = row("Ann");
    const std::string marks = "\u0301\u0302\u200D\u0303";
    // The names try to open or close tags, reverse the direction, end the isolation early, start
    // new lines and pile up 12 accents on one letter.
    for (const std::string& name : {std::string("<size=+400>Ann"), std::string("</color>"),
                                    std::string("<#f00>Ann"), std::string("Bo\u202E\u05D0"),
                                    std::string("\u05D0\u05D1\u2069\u05D2"), std::string("Ann\n\u2028\tBo"),
                                    "A" + marks + marks + marks + marks, std::string("I <3 you > him")}) {
        const engine::TextLayout laid = row(name);
        ASSERT_EQ(laid.Lines.size(), 1u) << name;
        EXPECT_EQ(laid.Lines[0].Baseline, plain.Lines[0].Baseline) << name;
        float left = laid.Lines[0].Left + laid.Lines[0].Width;
        // Walks from the back, because names differ in length while the text behind them does not.
        // The right edge of a character has to meet the left edge of the one after it, so a gap or
        // an overlap is found at its place.
        for (size_t i = 1; i <= end.size(); ++i) {
            const auto& seen = laid.Characters[static_cast<size_t>(laid.Length) - i];
            const auto& wanted = plain.Characters[static_cast<size_t>(plain.Length) - i];
            EXPECT_EQ(seen.Character, wanted.Character) << name;
            EXPECT_EQ(seen.OwnColor, false) << name;
            EXPECT_NEAR(seen.Space.Size.x, wanted.Space.Size.x, 0.01f) << name;
            EXPECT_NEAR(seen.Space.Max().x, left, 0.01f) << name << ": the end of the row moved";
            left = seen.Space.Min.x;
        }
    }
    // The name is enclosed in the isolate characters U+2068 and U+2069, a word joiner after the
    // less-than sign keeps it from starting a tag, and the tab becomes a space.
    EXPECT_EQ(Util::Foreign("I <3 \tyou"), "\u2068I <\u20603  you\u2069");
    EXPECT_EQ(Util::Foreign("\u0E01\u0E35\u0E49\u0E49\u0E49"), "\u2068\u0E01\u0E35\u0E49\u2069");
    EXPECT_EQ(Util::Foreign(""), "");
}

}  // namespace
