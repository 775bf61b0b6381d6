/*
 * Checks the texts a battle story puts on the panel: the timer, the note with pages and the text
 * boxes. Each is started through BattleStory and read from the widget's instance afterwards. The
 * text boxes depend on how many came since the last clearing, so tests of their looks have to
 * clear them first.
 */
#include "battle/board/BattleStory.h"
#include "engine/ui/Control.h"
#include "engine/ui/Layout.h"
#include "screens/battle/PanelTest.h"
#include "screens/battle/story/BlockTimer.h"
#include "screens/battle/story/ModalTextNote.h"
#include "screens/battle/story/TextBoxAnchor.h"

#include <cmath>

namespace {

class NarrationTest : public PanelTest {
  protected:
    void SetUp() override {
        PanelTest::SetUp();
        Show();
    }
    static BattleStory& Story() { return BattleStory::Instance(); }
    // The newest box is the last child of the anchor, so it is read right after it was added.
    static TextBox& Tell(const std::string& text) {
        Story().ShowTextBox(text);
        return *TextBoxAnchor::Instance->Host().Children().back()->Get<TextBox>();
    }
};

TEST_F(NarrationTest, AfterItsCountdownTheTimerPointsToTheNextReplay) {
    // The seconds are rounded up: 58.2 shows as 00:59.
    Story().ShowTimer("Closed", "The ferry is away", 58.2F);
    const engine::Ref<engine::Label>& time = BlockTimer::Instance->LabelTimer;
    EXPECT_EQ(Text(time), "00:59");
    Frames(60, 1);
    EXPECT_EQ(Text(time), "Available on next replay.");
    Story().HideTimer();
    EXPECT_EQ(Text(time), "");
}

TEST_F(NarrationTest, ThePlayerTurnsThePagesOfANoteAndClosesItOnce) {
    const ModalTextNote& note = *ModalTextNote::Instance;
    int closed = 0;
    const auto count = [&closed] { ++closed; };
    // Puts the text, the footer and the arrows that can be pressed into one string, so "Two|2 /
    // 3|<>" is a middle page.
    const auto page = [&note] {
        return Text(note.Text) + "|" + Text(note.Footer) + "|" +
               (note.ButtonPagePrev->Interactable() ? "<" : "") +
               (note.ButtonPageNext->Interactable() ? ">" : "");
    };
    Story().ShowNote({.Title = "Copies", .Pages = {"One", "Two", "Three"}, .Style = "stone"}, count);
    EXPECT_EQ(page(), "<line-indent=5%>One|1 / 3|>");
    Tap(note.ButtonPageNext->Host());
    EXPECT_EQ(page(), "<line-indent=5%>Two|2 / 3|<>");
    Tap(note.ButtonPageNext->Host());
    // One tap more than there are pages to turn: the last page stays.
    Tap(note.ButtonPageNext->Host());
    EXPECT_EQ(page(), "<line-indent=5%>Three|3 / 3|<");
    EXPECT_TRUE(note.BackStone->IsActive());
    ModalTextNote::Instance->ClickDone();
    ModalTextNote::Instance->ClickDone();
    EXPECT_EQ(closed, 1);

    // Without pages the note still opens, as one empty page with no page number, and without a
    // style it lies on parchment.
    Story().ShowNote({.Align = "center"}, count);
    EXPECT_EQ(Text(note.Text) + Text(note.Footer), "") << "one page, and no words";
    EXPECT_TRUE(note.BackParchment->IsActive());
    Story().HideNote();
    // HideNote closes without calling back, and it also takes the callback away, so a late click
    // does nothing.
    ModalTextNote::Instance->ClickDone();
    EXPECT_EQ(closed, 1) << "the battle has closed it";
}

TEST_F(NarrationTest, TextBoxesVaryInAFixedOrderThatBeginsAnewWhenTheyAreCleared) {
    Story().ClearTextBox();
    struct Look {
        float Turn, Left;
        glm::vec2 Flip;
    };
    // Turn and indent repeat after four boxes, the flip after three. The fifth box therefore has
    // the turn and indent of the first but the flip of the second.
    for (const Look& look : {Look{-0.23F, 0, {-1, -1}}, Look{0.77F, -60, {1, -1}}, Look{0.94F, -15, {1, 1}},
                             Look{-0.3F, 20, {-1, -1}}, Look{-0.23F, 0, {1, -1}}}) {
        const TextBox& box = Tell("Noon.");
        // Angles may come back as 359.77 instead of -0.23; the remainder brings both to the same
        // number.
        EXPECT_NEAR(std::remainder(box.Host().Transform().LocalAngles().z, 360), look.Turn, 1e-3);
        EXPECT_EQ(box.LayoutGroup->Left, look.Left);
        EXPECT_EQ(glm::vec2(box.Flippable->Transform().LocalScale()), look.Flip);
    }
    Story().ClearTextBox();
    // Zero is the indent of the first box; without the new start, the sixth would have -60.
    EXPECT_EQ(Tell("Noon.").LayoutGroup->Left, 0);
}

TEST_F(NarrationTest, MarkedWordsAreBoldAndAWhollyMarkedTextIsAHeading) {
    const TextBox& heading = Tell("<m>Little Dunnock</m>");
    EXPECT_EQ(heading.Text->Text(), "<size=+5><b><smallcaps>Little Dunnock</smallcaps></b></size>");
    EXPECT_TRUE(heading.Text->SmallCaps());
    EXPECT_EQ(heading.LayoutGroup->Top, 65);
    // Begins and ends with a mark without being marked as a whole, so looking at both ends alone
    // would wrongly make it a heading.
    const TextBox& words = Tell("<m>Nine</m> farms, two <m>feuds</m>");
    EXPECT_EQ(words.Text->Text(),
              "<b><smallcaps>Nine</smallcaps></b> farms, two <b><smallcaps>feuds</smallcaps></b>");
    EXPECT_FALSE(words.Text->SmallCaps());
    // The second, fourth and sixth line move in by two spaces and the third by one, while the
    // others stay at the edge.
    EXPECT_EQ(Tell("1\n2\n3\n4\n5\n6\n7").Text->Text(), "1\n  2\n 3\n  4\n5\n  6\n7") << "ragged";
}

}  // namespace
