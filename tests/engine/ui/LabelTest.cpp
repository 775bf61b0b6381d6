/*
 * Checks that a label's bend is applied once in each layout, and that a link is found from a point
 * in the world without drawing first.
 */
#include "engine/ui/Label.h"
#include "support/UiTest.h"

namespace {

using namespace engine;

using LabelTest = UiTest;

TEST_F(LabelTest, EachLayoutStartsFlatSoThatBendsNeverAddUp) {
    Object& canvas = Load(R"xml(<widget size="300 100"><Label Text="Arc"/></widget>)xml");
    auto* label = canvas.GetBelow<Label>();
    const auto corner = [&] { return label->Laid().Characters[0].Corners[0].y; };
    const float flat = corner();
    label->Bend = [](TextLayout& laid) {
        for (glm::vec2& point : laid.Characters[0].Corners) point.y += 10;
    };
    // If a layout started from the bent corners, the third would end 30 above the flat one instead
    // of 10.
    for (int i = 0; i < 3; ++i) {
        label->ForceLayout();
        EXPECT_FLOAT_EQ(corner(), flat + 10);
    }
    label->SetText("Art");
    EXPECT_FLOAT_EQ(corner(), flat + 10) << "a new text is bent too";
}

TEST_F(LabelTest, ALinkIsFoundAlsoBeforeItWasDrawn) {
    Object& canvas = Load(R"xml(<widget name="Text" anchor="left middle" size="300 100">
        <Label Text="&lt;link=mill>the mill&lt;/link>"/></widget>)xml");
    auto* label = canvas.GetBelow<Label>();
    const Rect box = label->Host().Rect()->Local();
    // 10 from the left and 20 below the top, which is on the first line of the text.
    const glm::vec2 nearTop(box.Min.x + 10, box.Max().y - 20);
    EXPECT_EQ(label->LinkAt(label->Host().Transform().ToWorld({nearTop, 0})), "mill");
}

}  // namespace
