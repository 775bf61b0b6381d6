/*
 * Breaks a text into lines with the authored limits and shows it on labels. OnFrame watches Text
 * and, after a change, fills one label with the markup and one without. TestTextBox takes a text
 * directly and shows it with the line indents of a text box.
 */
#include "devtools/testers/TextTester.h"

#include "engine/authored/Registry.h"
#include "engine/data/Pattern.h"
#include "engine/ui/Label.h"
#include "foundation/text/UtilString.h"

AUTHORED(TextTester, Component, TextOriginal, TextNoMarkup, MaxLineLength, FirstSplitMinSize,
         LastSplitMinSize, Text, Write, TestTextBox);

namespace {

// Turns the m tags into the label tags that the caller picks.
std::string Marked(const std::string& text, const char* begin, const char* end) {
    static const engine::Pattern opening("<m>"), closing("</m>");
    return closing.Replace(opening.Replace(text, begin), end);
}

// Puts two blanks before lines 2, 4, 6 and so on, and one before lines 3, 9, 15 and so on.
std::string Indented(const std::string& text) {
    static const engine::Pattern lineBreak("\n");
    return lineBreak.Replace(text, [line = 1](const engine::PatternMatch&) mutable {
        ++line;
        return line % 2 == 0 ? "\n  " : line % 3 == 0 ? "\n " : "\n";
    });
}

}  // namespace

std::string TextTester::Broken(const std::string& text) const {
    return UtilString::BreakText(text, MaxLineLength, FirstSplitMinSize, LastSplitMinSize, false);
}

void TextTester::OnFrame() {
    // Does the costly breaking only after a change. An empty Text at the start equals _lastText,
    // so the labels keep what they had.
    if (Text == _lastText) return;
    _lastText = Text;
    static const engine::Pattern tags("<[^<]+>");
    const std::string input = UtilString::WithLineBreaks(Text);
    TextOriginal->SetText(Marked(Broken(input), "<b><i>", "</b></i>"));
    // The tags go before the text is broken, so they can't affect where these lines end.
    TextNoMarkup->SetText(Marked(Broken(tags.Replace(input, "")), "<b><i>", "</b></i>"));
}

void TextTester::TestTextBox(const std::string& text) {
    // Indents after breaking, because the breaks that Broken puts in count as lines too. _lastText
    // stays as it was, so OnFrame leaves this result alone until Text changes.
    TextOriginal->SetText(Marked(Indented(Broken(text)), "<b><smallcaps>", "</smallcaps></b>"));
}
