/*
 * Stacks story texts as boxes under this object. AddTextBox breaks a text into indented lines,
 * copies the template box, fills it and plays a sound. The running count of boxes picks margin,
 * tilt and mirroring from the tables. Clear destroys the boxes and resets the count, so the next
 * text starts at the first entries again.
 */
#include "screens/battle/story/TextBoxAnchor.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/data/Pattern.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "foundation/sound/AudioUtil.h"
#include "foundation/text/UtilString.h"
#include "screens/shared/StoryMarks.h"

AUTHORED(TextBoxAnchor, GUIElement, Rotations, Offsets, FlipHoriz, FlipVert, TextBoxTemplate, MaxLineLength,
         FirstSplitMinSize, LastSplitMinSize, ShowSound);

engine::Ref<TextBoxAnchor> TextBoxAnchor::Instance;

namespace {

constexpr float HeadingTop = 65;

// Wraps the count around the table: count 5 takes entry 1 of four rotations, but entry 2 of three
// flips. The table must not be empty, or the remainder divides by zero.
template <class T>
auto InTurn(const std::vector<T>& table, int32_t count) {
    return table[static_cast<size_t>(count) % table.size()];
}

}  // namespace

void TextBoxAnchor::DoAwake() {
    if (engine::BecomeInstance(*this)) Clear();
}

void TextBoxAnchor::Clear() {
    for (engine::Object* box : Host().Children()) engine::Destroy(*box);
    _count = 0;
    Host().SetActive(false);
}

void TextBoxAnchor::AddTextBox(const std::string& text) {
    static const engine::Pattern Heading("^<m>[^<]+<\\/m>$");  // a text that is one marked phrase
    Host().SetActive(true);
    TextBox& box = *engine::Copy(TextBoxTemplate->Host(), &Host()).Get<TextBox>();
    std::string lines = InLines(text);
    // Tested before other tags are added, since the pattern has to match from the first character
    // to the last.
    const bool isHeading = Heading.IsIn(lines);
    if (isHeading) {
        box.Text->SetSmallCaps(true);
        lines = "<size=+5>" + lines + "</size>";
    }
    box.Text->SetText(WithMarks(lines, "<b><smallcaps>", "</smallcaps></b>"));
    box.LayoutGroup->SetMargins(static_cast<float>(InTurn(Offsets, _count)),
                                isHeading ? HeadingTop : box.LayoutGroup->Top);
    Lay(box);
    AudioUtil::PlayClipAt(ShowSound, {0, 0, 0}, 1);
    // Counted last, because the margin and Lay above must read the same count.
    ++_count;
}

void TextBoxAnchor::Lay(TextBox& box) const {
    box.Host().Transform().SetLocalAngles(InTurn(Rotations, _count));
    box.Flip(InTurn(FlipHoriz, _count) != 0, InTurn(FlipVert, _count) != 0);
}

// Indents the lines unevenly: the second line by two blanks, the third by one, the fourth by two again.
std::string TextBoxAnchor::InLines(const std::string& text) const {
    const std::string broken =
        UtilString::BreakText(text, MaxLineLength, FirstSplitMinSize, LastSplitMinSize, false);
    std::string lines;
    int32_t breaks = 0;
    for (const char letter : broken) {
        lines += letter;
        if (letter != '\n') continue;
        ++breaks;
        // Later breaks follow the same sums: the fourth gives (4 + 1) % 3 = 2 and no blank, the
        // fifth is odd and gives two.
        lines += breaks % 2 == 1 ? "  " : (breaks + 1) % 3 == 0 ? " " : "";
    }
    return lines;
}
