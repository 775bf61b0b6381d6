/*
 * Follows a text from its tags through fonts and faces to finished lines. ReadTags() splits markup
 * into characters and looks, Font picks a face for each character, and TextLayout arranges the
 * result in a box. The layout tests go through Lay() with a box of 300 by 200 unless they name
 * another, and most expected positions are fractions of these numbers. Heights grow upwards, so
 * the first line has the largest y. Characters are indexed in reading order, which differs from
 * their order on the screen when text runs from right to left.
 */
#include "engine/data/Unicode.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/text/Font.h"
#include "engine/text/TextLayout.h"
#include "engine/text/TextTags.h"
#include "support/ExpectedLog.h"

#include <gtest/gtest.h>

#include <set>

namespace {

using namespace engine;

// Gives the characters that remain after the tags are read, as UTF-8. A sprite takes the place of
// one character, U+FFFC, which is turned into a star here to keep the expected texts readable.
std::string Shown(std::string_view text, bool markup = true) {
    std::string shown;
    for (const char32_t c : ReadTags(text, markup).Characters) AppendCharacter(shown, c == 0xFFFC ? U'*' : c);
    return shown;
}

TEST(Text, TagsAreRemovedAndOtherTextIsShown) {
    // A tag is removed only if it is known and its value is valid; otherwise it stays as plain
    // text. That is why a size without a sign, a colour with the digits GG, the values inf and nan
    // and a sprite name with slashes all remain visible. A known closing tag vanishes even if
    // nothing was open.
    for (const auto& [text, shown] : std::initializer_list<std::pair<const char*, const char*>>{
             {"a<b>b</b>c", "abc"},
             {"<size=-30><Tap to Set Name>", "<Tap to Set Name>"},
             {"x < y <b", "x < y <b"},
             {"<#F00>r<#FF0000>r<#ff000080>r</color>", "rrr"},
             {"<#GG0000>", "<#GG0000>"},
             {"5 <sprite name=\"up\" color=#DB1616> <sprite name=\"heart\" tint>", "5 * *"},
             {"<size=30>absolute", "<size=30>absolute"},
             {"<width=50%><indent=-5%><line-indent=10%><line-height=115%><cspace=0.1em><nobr><smallcaps><i>z",
              "z"},
             {"<link=\"terms of use\">terms</link>", "terms"},
             {"</b></unknown>", "</unknown>"},
             {"<size=+inf>a<size=+50%>b<width=nan%>c", "<size=+inf>a<size=+50%>b<width=nan%>c"},
             {"<sprite name=\"../../secret\">", "<sprite name=\"../../secret\">"},
         })
        EXPECT_EQ(Shown(text), shown);
    EXPECT_EQ(Shown("<b>a", false), "<b>a");
}

TEST(Text, AnOpenTagHoldsToTheEndAndClosingOnesNest) {
    const TaggedText text = ReadTags("a<#FF0000>b<color=white>c</color>d<b>e");
    // LookOf has one entry for each shown character, an index into Looks. Counting without tags,
    // "abcde" has c at 2 and d at 3.
    const auto look = [&](size_t i) { return text.Looks[text.LookOf[i]]; };
    EXPECT_FALSE(look(0).Color);
    EXPECT_EQ(look(2).Color, Color::White());
    // Closing white brings back the red around it, not the state without a colour. Red and bold
    // are never closed and so hold up to the last character.
    EXPECT_EQ(look(3).Color, (Color{1, 0, 0, 1}));
    EXPECT_TRUE(look(4).Bold && look(4).Color);
}

TEST(Text, OtherFacesSupplyMissingCharacters) {
    const auto font = Font::Load("Lato");
    const Face& main = font->Main({});
    EXPECT_EQ(&font->For(U'a', {}), &main);
    for (const char32_t character : std::u32string_view(U"龍ש하ท★"))
        EXPECT_NE(&font->For(character, {}), &main) << static_cast<uint32_t>(character);
    EXPECT_NE(&font->For(U'龍', {.Bold = true}), &font->For(U'龍', {}));
    // If no face has the character, the main one is returned, so For() always has a face to give.
    EXPECT_EQ(&font->For(char32_t(0x10FFFD), {}), &main);

    const Face missing("no/such.ttf");
    EXPECT_FALSE(missing.Has('a'));
    // A face whose file is missing still shapes text, one glyph for each of the three characters.
    // Letters are drawn as boxes, and the blank stays empty.
    const auto shown = missing.Shape(U"a b", false)->Glyphs;
    ASSERT_EQ(shown.size(), 3u);
    EXPECT_FALSE(missing.Draw(shown[0].Number, 24).Grey.empty()) << "a letter without a font is a box";
    EXPECT_TRUE(missing.Draw(shown[1].Number, 24).Grey.empty());
    DeliverLog();
    // Asking the missing face several times must report it only once.
    EXPECT_EQ(ExpectedLog::Count("There is no font no/such.ttf"), 1);
}

class LayoutOfText : public testing::Test {
  protected:
    static TextLayout Lay(std::string_view text, TextFormat format = {}, glm::vec2 box = {300, 200}) {
        TextLayout layout;
        layout.Arrange(text, format, box);
        return layout;
    }
    // Puts together the characters of one line from its range in the layout. The blank at which a
    // line breaks belongs to the line it ends.
    static std::string Line(const TextLayout& layout, size_t n) {
        std::string text;
        const TextLine& line = layout.Lines[n];
        for (int i = line.First; i < line.First + line.Count; ++i)
            AppendCharacter(text, layout.Characters[static_cast<size_t>(i)].Character);
        return text;
    }
};

TEST_F(LayoutOfText, BreaksAtBlanksBetweenIdeogramsAndInsideWordsThatAreTooLong) {
    const TextLayout words = Lay("Quick brown foxes jump over");
    ASSERT_EQ(words.Lines.size(), 2u);
    EXPECT_EQ(Line(words, 0), "Quick brown foxes ");
    EXPECT_LE(words.Lines[0].Width, 300);
    EXPECT_EQ(Lay("日本語の文章は空白なしで折り返す").Lines.size(), 2u);
    EXPECT_GT(Lay("Donaudampfschifffahrtsgesellschaft").Lines.size(), 1u);
    // Each line break opens a new line, even at the end of the text: "one", an empty line, "two"
    // and another empty one.
    EXPECT_EQ(Lay("one\n\ntwo\n").Lines.size(), 4u);
    EXPECT_EQ(Lay("Quick brown foxes jump over", {.Wrap = false}).Lines.size(), 1u);
    // The three words may not be separated and do not fit behind "Quick", so they move to the next
    // line together.
    EXPECT_EQ(Line(Lay("Quick <nobr>brown foxes jump</nobr> over"), 0), "Quick ");
    // two words without a space between them
    EXPECT_EQ(Line(Lay("สวัสดีครับ", {}, {100, 200}), 0), "สวัสดี");
}

TEST_F(LayoutOfText, CutsLongWordsBetweenLettersInTheOrderOfReading) {
    std::string marked, hebrew;
    for (int i = 0; i < 300; ++i) {
        // Each x is followed by a combining accent, a character of its own. A line may not begin
        // with an accent, which would tear it from its letter.
        marked += "x\u0301";
        hebrew += "ש";
    }
    const TextLayout marks = Lay(marked), right = Lay(hebrew);
    ASSERT_GT(marks.Lines.size(), 5u);
    for (const TextLine& line : marks.Lines)
        EXPECT_EQ(marks.Characters[static_cast<size_t>(line.First)].Character, U'x');
    // Going through the Hebrew text in reading order, the line number may never fall. Cutting by
    // position on the screen would put the end of the word on the first line.
    for (int i = 1; i < right.Length; ++i)
        ASSERT_GE(right.Characters[static_cast<size_t>(i)].Line,
                  right.Characters[static_cast<size_t>(i) - 1].Line);
}

TEST_F(LayoutOfText, AnIndentWithinALineAlsoHoldsForTheLinesThatFollow) {
    const TextLayout list = Lay("<indent=10%>-<indent=20%>an item of several words that need two lines");
    // The indents are shares of the box width: 10% of 300 is 30 and 20% is 60. The second one
    // moves the text that follows on the same line and is also where the next line begins.
    EXPECT_NEAR(list.Characters[0].Space.Min.x, 30, 0.01f);
    EXPECT_NEAR(list.Characters[1].Space.Min.x, 60, 0.01f);
    ASSERT_GT(list.Lines.size(), 1u);
    EXPECT_NEAR(list.Lines[1].Left, 60, 0.01f);
}

TEST_F(LayoutOfText, ShowsCharactersAsWideAsASentence) {
    // A single character that is drawn as a whole phrase. The wide box keeps it from being limited
    // by the line.
    const TextLayout layout = Lay("﷽", {.Size = 90}, {2000, 200});
    EXPECT_TRUE(layout.Characters[0].Visible);
    EXPECT_GT(layout.Lines[0].Width, 500);
}

TEST_F(LayoutOfText, StandsWhereItIsAligned) {
    for (const auto& [across, left] :
         {std::pair(TextAcross::Left, 0.f), {TextAcross::Center, 0.5f}, {TextAcross::Right, 1.f}}) {
        const TextLayout layout = Lay("Hi", {.Across = across});
        // The free space of the line is multiplied by 0, 0.5 or 1, and the result is where the
        // text begins.
        EXPECT_NEAR(layout.Characters[0].Space.Min.x, (300 - layout.Lines[0].Width) * left, 0.01f);
    }
    const auto rightEnd = [](std::string_view text, TextAcross across) {
        const TextLine line = Lay(text, {.Across = across}).Lines.back();
        return line.Left + line.Width;
    };
    EXPECT_NEAR(rightEnd("שלום", TextAcross::Left), 300, 0.01f) << "read from the right, it begins there";
    // The last line is empty after the break and has no letters to tell its direction, so it takes
    // that of the line before.
    EXPECT_NEAR(rightEnd("שלום\n", TextAcross::Left), 300, 0.01f) << "and so will the next line";
    // In text that runs from the right, the indent of 30 is taken from the right side: 300 - 30 =
    // 270.
    EXPECT_NEAR(rightEnd("<indent=10%>שלום", TextAcross::Left), 270, 0.01f);
    EXPECT_LT(rightEnd("שלום", TextAcross::Center), 250);
    // The first letters decide. A text that begins with "Hi" stands at the left although Hebrew
    // follows.
    EXPECT_LT(rightEnd("Hi שלום", TextAcross::Left), 200);
    const auto baseline = [&](TextDown down) { return Lay("H", {.Down = down}).Lines[0].Baseline; };
    EXPECT_GT(baseline(TextDown::Top), baseline(TextDown::Middle));
    EXPECT_GT(baseline(TextDown::Middle), baseline(TextDown::Bottom));
    // The middle of the capital letter is that of the box.
    const TextLayout middle = Lay("H", {.Down = TextDown::Midline});
    // Half the height of a capital at size 32 above the baseline lies the middle of the letter,
    // which must be at 100 in a box 200 high.
    EXPECT_NEAR(middle.Lines[0].Baseline + Font::Load("Lato")->Main({}).CapHeight() * 32 / 2, 100, 0.5f);
}

TEST_F(LayoutOfText, ATagMakesNoTextTooSmallToRead) {
    const float width = Lay("Loading", {.Size = 16}).Lines[0].Width;
    // 34 - 30 would be 4, but a tag cannot shrink text below 16, so the width equals that of size
    // 16. If the text itself is set to 12, that limit does not enlarge it.
    EXPECT_NEAR(Lay("<size=-30>Loading", {.Size = 34}).Lines[0].Width, width, 0.1F);
    EXPECT_LT(Lay("<size=-30>Loading", {.Size = 12}).Lines[0].Width, width) << "the whole text is smaller";
}

TEST_F(LayoutOfText, MixedDirectionsStandInTheirOrder) {
    const TextLayout layout = Lay("a שלום b", {.Wrap = false});
    const auto x = [&](size_t i) { return layout.Characters[i].Space.Min.x; };
    // The characters 2 to 5 are Hebrew. From left to right the order on the screen is 0, then 5
    // back to 2, then 7, as only the inner word is reversed.
    EXPECT_LT(x(0), x(5));
    EXPECT_LT(x(5), x(2));
    EXPECT_LT(x(2), x(7));
}

TEST_F(LayoutOfText, EachParagraphRunsInItsOwnDirection) {
    const TextLayout layout = Lay("שלום a\nb שלום");
    const auto x = [&](size_t i) { return layout.Characters[i].Space.Min.x; };
    // The first paragraph begins in Hebrew, so its first letter stands right of the "a" at 5. The
    // second begins with the "b" at 7, which stands left of the Hebrew after it.
    EXPECT_GT(x(0), x(5));
    EXPECT_LT(x(7), x(9));
    // The space at the end of a line hangs over the left edge and shifts nothing.
    const TextLayout lines = Lay("שלום עולם שלום עולם שלום עולם שלום עולם");
    ASSERT_GT(lines.Lines.size(), 1u);
    for (const TextCharacter& character : lines.Characters)
        if (character.Visible) {
            const TextLine& line = lines.Lines[static_cast<size_t>(character.Line)];
            EXPECT_GE(character.Space.Min.x, line.Left - 0.01f);
            EXPECT_LE(character.Space.Max().x, line.Left + line.Width + 0.01f);
        }
}

TEST_F(LayoutOfText, EachGapBetweenCharactersIsFoundAtItsOwnCaret) {
    // The texts cover letters that may be joined into one glyph, such as the ffi in "office",
    // numbers within text from the right, and places where the direction changes. There two gaps
    // can lie at nearly the same spot, yet each caret must lead back to its own gap.
    for (const char* text : {"office\nfluff\n", "שלום יש לי 250 ", "قلت له hello", "25 שלום",
                             "I say שלום 25 עולם, a", "a ٢٥ שלום", "שלום abc שלום\nabc שלום\n"}) {
        const TextLayout layout = Lay(text, {.Wrap = false, .Across = TextAcross::Center});
        for (int gap = 0; gap <= layout.Length; ++gap)
            EXPECT_EQ(layout.GapAt(layout.CaretAt(gap).Center()), gap) << text;
        // A point far outside on the side where the line starts gives gap 0. On the other side it
        // gives the gap before the line break, or the end of the text if there is just one line.
        const float start = layout.Lines[0].StartsAtRight ? 1000.f : -1000.f;
        EXPECT_EQ(layout.GapAt({start, 190}), 0) << text;
        const int end = layout.Lines.size() > 1 ? layout.Lines[1].First - 1 : layout.Length;
        EXPECT_EQ(layout.GapAt({-start, 190}), end) << text;
    }
    const TextLayout layout = Lay("office\nfluff\n"), cut = Lay("日本語の文章は空白なしで折り返す");
    // A line that was cut without a break character has none to stop in front of, so its end is
    // the same gap as the start of the next line.
    EXPECT_EQ(cut.GapAt({300, 190}), cut.Lines[1].First);
    EXPECT_LT(layout.CaretAt(layout.Length).Min.y, layout.CaretAt(7).Min.y);
    // Even an empty text has a caret; centred, it stands at half of 300.
    EXPECT_NEAR(Lay("", {.Across = TextAcross::Center}).CaretAt(0).Min.x, 150, 0.01f);
}

TEST_F(LayoutOfText, FindsTheLargestSizeThatFits) {
    const TextFormat format{.AutoSize = true, .SizeMin = 10, .SizeMax = 60};
    EXPECT_EQ(Lay("Hi", format).Size, 60);
    const TextLayout small =
        Lay("A longer text that has to shrink until it fits into its narrow box", format, {200, 60});
    EXPECT_LT(small.Size, 30);
    EXPECT_LE(small.Extent.y, 60.1f);
    // If the lines are too high even at the smallest size, the last ones are left out. Up to half of the last
    // line that is shown may lie outside the box.
    const TextLayout cut = Lay(std::string(300, 'W'), format, {200, 60});
    // The box is 60 high, and half a line at the smallest size of 10 adds about 6.
    EXPECT_LE(cut.Extent.y, 66);
    EXPECT_TRUE(cut.Characters.front().Visible && !cut.Characters.back().Visible);
    // A smaller size is chosen before a word is cut in two.
    EXPECT_EQ(Lay("Skirmishers", format, {120, 400}).Lines.size(), 1u);
    TextFormat cutting = format;
    cutting.CutsWords = true;
    // When words may be cut, the largest size wins and the word is spread over several lines.
    EXPECT_EQ(Lay("Skirmishers", cutting, {120, 400}).Size, 60) << "unless it may be cut";
    // A width of 0 stands for no limit: the text is measured on one line. With a limit of 100 it
    // needs at least a second one, hence more than 1.5 times the height.
    EXPECT_NEAR(TextLayout::Measure("one two", {}, 0).x, Lay("one two").Lines[0].Width, 0.01f);
    EXPECT_GT(TextLayout::Measure("one two three", {}, 100).y,
              TextLayout::Measure("one two three", {}, 0).y * 1.5f);
}

TEST_F(LayoutOfText, KnowsTheLinkUnderAPoint) {
    const TextLayout layout = Lay("read <link=terms>the terms</link> now");
    // Without the tags the text is "read the terms now", and character 6 is the h of "the", inside
    // the link. LinkAt() gives an index into Links, or -1 where there is none.
    const glm::vec2 inside = layout.Characters[6].Space.Center();
    ASSERT_EQ(layout.LinkAt(inside), 0);
    EXPECT_EQ(layout.Links[0], "terms");
    EXPECT_EQ(layout.LinkText(0), "the terms");
    EXPECT_EQ(layout.LinkAt(layout.Characters[1].Space.Center()), -1);
}

}  // namespace
