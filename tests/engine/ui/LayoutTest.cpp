/*
 * Checks where layout groups put their children and how boxes and texts get their sizes from their
 * content. The tests load a small tree, change a size, an order, a picture or a text, let a frame
 * or Layout::Now() lay it out again and compare places or sizes. Places() writes the active
 * children into one string in child order, so that a single comparison covers order, position and
 * size.
 */
#include "engine/render/Bitmap.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "support/UiTest.h"

namespace {

using namespace engine;

class LayoutTest : public UiTest {
  protected:
    // "left edge:width " of each active child; if `vertical`, "distance from the top:height ".
    static std::string Places(const Object& group, bool vertical = false) {
        const Rect own = group.Rect()->Local();
        std::string places;
        for (const Object* child : group.Children()) {
            if (!child->IsActive()) continue;
            // A child's position plus its own lower left corner gives that corner in the space of
            // the group.
            const glm::vec2 min = glm::vec2(child->Rect()->LocalPosition()) + child->Rect()->Local().Min;
            const glm::vec2 size = child->Rect()->Size();
            // Vertical places count down from the group's upper edge to the child's upper edge,
            // which is at min.y + size.y.
            const float at = vertical ? own.Max().y - min.y - size.y : min.x - own.Min.x;
            places += std::to_string(std::lround(at)) + ":" +
                      std::to_string(std::lround(vertical ? size.y : size.x)) + " ";
        }
        return places;
    }
};

TEST_F(LayoutTest, ARowFollowsOrderAndSpacingAndLeavesOutDisabledChildren) {
    Object& canvas = Load(R"xml(<widget name="Row" size="400 100"><LayoutGroup Spacing="10" Left="5"/>
        <widget name="a" size="50 20"/><widget name="b" size="60 20"/><widget name="c" size="70 20"/></widget>)xml");
    Object& row = *canvas.Find("Row");
    auto* group = row.Get<LayoutGroup>();
    // b starts at 5 + 50 + 10 = 65 and c at 65 + 60 + 10 = 135.
    EXPECT_EQ(Places(row), "5:50 65:60 135:70 ");
    row.Find("b")->SetActive(false);
    Frame();
    EXPECT_EQ(Places(row), "5:50 65:70 ");
    row.Find("a")->MoveToLast();
    group->SetSpacing(-20);
    Frame();
    // The order is now b, c, a. With b left out, a starts at 5 + 70 - 20 = 55.
    EXPECT_EQ(Places(row), "5:70 55:50 ");
    group->SetOn(false);
    row.Find("b")->SetActive(true);
    Frame();
    // While the group is off nothing is moved, so b is back at 65, where it last stood, although
    // it overlaps the others.
    EXPECT_EQ(Places(row), "65:60 5:70 55:50 ");
    group->SetOn(true);
    Frame();
    // b is placed again: c starts at 5 + 60 - 20 = 45 and a at 45 + 70 - 20 = 95.
    EXPECT_EQ(Places(row), "5:60 45:70 95:50 ");
}

TEST_F(LayoutTest, ANegativePreferredWidthClosesTheGapOfAShrinkingCard) {
    Object& canvas =
        Load(R"xml(<widget name="Row" size="400 100"><LayoutGroup Spacing="10" SizesWidth="true"/>
        <widget name="a"><LayoutElement PreferredWidth="50"/></widget>
        <widget name="b"><LayoutElement PreferredWidth="50"/></widget>
        <widget name="c"><LayoutElement PreferredWidth="50"/></widget></widget>)xml");
    // b starts at 50 + 10 = 60 and ends at 50, so c follows at 50 + 10 = 60. One gap is left
    // between a and c instead of two.
    canvas.Find("Row/b")->Get<LayoutElement>()->SetPreferredWidth(-10);
    Frame();
    EXPECT_EQ(Places(*canvas.Find("Row")), "0:50 60:-10 60:50 ");
}

TEST_F(LayoutTest, ABoxGrowsWithItsColumnAndSharesTheRemainingSpace) {
    Object& canvas = Load(
        R"xml(<widget name="Box" size="200 10"><LayoutGroup Vertical="true" Spacing="5" Top="10" Bottom="10"
            SizesHeight="true" SizesWidth="true" FillsWidth="true"/><FitSize/>
        <widget name="a"><LayoutElement PreferredHeight="30"/></widget>
        <widget name="b"><LayoutElement MinHeight="40"/></widget></widget>)xml");
    Object& box = *canvas.Find("Box");
    // 10 + 30 + 5 + 40 + 10 = 95. b has no preferred height, so its minimum of 40 counts.
    EXPECT_EQ(box.Rect()->Size(), glm::vec2(200, 95));
    EXPECT_EQ(Places(box, true), "10:30 45:40 ");
    EXPECT_EQ(box.Find("a")->Rect()->Size().x, 200);
    box.Find("a")->Get<LayoutElement>()->SetPreferredHeight(100);
    Frame();
    EXPECT_EQ(box.Rect()->Size().y, 165);
    // This goes off first, since it would otherwise set the height that the next line gives by
    // hand.
    box.Get<FitSize>()->SetOn(false);
    box.Rect()->SetHeight(265);
    box.Find("b")->Get<LayoutElement>()->FlexibleHeight = 1;
    Layout::Now(box);
    // The column needs 165 of the 265, and b alone is flexible, so it takes the other 100 and
    // grows from 40 to 140.
    EXPECT_EQ(Places(box, true), "10:100 115:140 ");
}

TEST_F(LayoutTest, ATextTakesMoreHeightInANarrowerBox) {
    Object& canvas =
        Load(R"xml(<widget name="Box" size="800 400"><widget name="Text" anchor="stretch top" size="0 10">
        <Label Text="Some words that need more than a single line in a narrow box"/><FitSize/></widget></widget>)xml");
    const RectTransform& text = *canvas.Find("Box/Text")->Rect();
    // Copied before the box gets narrower, while text is a reference and shows the new size
    // afterwards.
    const float height = text.Size().y;
    canvas.Find("Box")->Rect()->SetWidth(200);
    Frame();
    EXPECT_GT(text.Size().y, 2 * height);
}

TEST_F(LayoutTest, APictureOfAnotherSizeMovesItsNeighbours) {
    Object& canvas = Load(R"xml(<widget name="Row" size="400 100"><LayoutGroup SizesWidth="true"/>
        <widget name="a"><Image/></widget><widget name="b"><LayoutElement PreferredWidth="50"/></widget></widget>)xml");
    // No call asks for a new layout, so the sprite itself has to cause it; its width of 30 becomes
    // the width of a.
    canvas.GetBelow<Image>()->SetSprite(Sprite::Pack(Bitmap(30, 4), "wide"));
    Frame();
    EXPECT_EQ(Places(*canvas.Find("Row")), "0:30 30:50 ");
}

TEST_F(LayoutTest, ATextInARowTakesTheWidthThatIsLeftAndMakesTheRowHigher) {
    // The label has to take the remaining 300 - 100 = 200 both by itself and with an element that
    // prefers 0 and is flexible.
    for (const std::string element : {"", "<LayoutElement PreferredWidth=\"0\" FlexibleWidth=\"1\"/>"}) {
        Object& canvas = Load(R"xml(<widget name="Row" size="300 10">
            <LayoutGroup SizesWidth="true" SizesHeight="true"/><FitSize/>
            <widget name="Icon"><LayoutElement PreferredWidth="100" PreferredHeight="40"/></widget>
            <widget name="Text"><Label/>)xml" +
                              element + "</widget></widget>");
        auto* label = canvas.GetBelow<Label>();
        label->SetText("Some words that need more than a single line in a narrow row");
        Frame();
        EXPECT_EQ(Places(*canvas.Find("Row")), "0:100 100:200 ");
        // This is more than the icon's 40, so the next line shows that the text decides the height
        // of the row.
        EXPECT_GT(label->PreferredHeight(200), 100);
        EXPECT_EQ(canvas.Find("Row")->Rect()->Size().y, label->PreferredHeight(200));
    }
}

}  // namespace
