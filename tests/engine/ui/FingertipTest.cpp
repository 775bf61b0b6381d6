/*
 * Checks that a press which narrowly misses a small button still reaches it, and where that help
 * has to stop. The first test asks for the object meant at single points, without pressing. The
 * second sends real taps and drags through the pointer, to show that the same spot can press a
 * button and scroll the list beneath it. Widgets are placed around the screen's middle at (500,
 * 250).
 */
#include "engine/core/Object.h"
#include "engine/ui/Control.h"
#include "engine/ui/Fingertip.h"
#include "support/UiTest.h"

#include <string>
#include <tuple>

namespace {

using namespace engine;

// The name of the object that a press at the point reaches; a fingertip is 57 pixels wide.
std::string At(glm::vec2 point) {
    const Object* meant = Fingertip::Meant(point);
    return meant ? meant->Name() : "-";
}

TEST_F(UiTest, APressBesideASmallButtonReachesIt) {
    Object& canvas = Load(R"xml(<widget name="Panel" size="900 400"><Image/>
        <widget name="Left" size="20 20" pos="-20 0"><Image/><Button/></widget>
        <widget name="Right" size="20 20" pos="20 0"><Image/><Button/></widget>
        <widget name="Wide" size="200 200" pos="-300 0"><Image/><Button/>
            <widget name="Info" size="20 20" pos="80 80"><Image/><Button/></widget></widget>
        <widget name="Near" size="20 20" pos="-185 0"><Image/><Button/></widget></widget>)xml");
    // Left covers 470 to 490 and Right 510 to 530. The point 457 is 13 pixels from Left and
    // reaches it; 440 is 30 away, more than half a fingertip. At 302 Near wins, although its edge
    // is 3 pixels off and Wide's 2.
    const std::tuple<glm::vec2, const char*, const char*> presses[] = {
        {{480, 250}, "Left", "on it"},
        {{457, 250}, "Left", "beside it"},
        {{480, 277}, "Left", "above it"},
        {{440, 250}, "Panel", "too far away"},
        {{498, 250}, "Left", "the nearer one"},
        {{502, 250}, "Right", "the nearer one"},
        {{298, 250}, "Wide", "what lies under the finger comes first"},
        {{302, 250}, "Near", "beside both"},
        {{265, 330}, "Info", "it lies on a larger one"},
        {{280, 345}, "Info", "it lies on a larger one"},
        {{200, 250}, "Wide", "its middle stays its own"},
    };
    for (const auto& [point, meant, why] : presses) EXPECT_EQ(At(point), meant) << why << ", at " << point.x;

    canvas.Find("Panel/Left")->Get<Button>()->SetInteractable(false);
    EXPECT_EQ(At({457, 250}), "Panel") << "it can't be used";
    // The cover spans 497.5 to 542.5, so it hides Right completely and also lies under the point.
    Load(R"xml(<widget name="Cover" size="45 45" pos="20 0"><Image/></widget>)xml");
    EXPECT_EQ(At({502, 250}), "Cover") << "nobody sees the button";
}

TEST_F(UiTest, ATapBesideASmallButtonPressesItAndADragMovesWhatLiesThere) {
    Object& canvas = Load(R"xml(<widget name="View" size="200 200"><Image/><ScrollView Content="Content"/>
        <widget name="Content" anchor="stretch top" size="0 600"/></widget>
        <widget name="Small" size="20 20" pos="112 0"><Image/><Button/></widget>)xml");
    int clicks = 0;
    auto* button = canvas.Find("Small")->Get<Button>();
    button->Click.Add([&] { ++clicks; });
    // This point is on the view, which ends at 600, and 7 pixels left of the button. A tap goes to
    // the button, while a drag from here must go to the view.
    Press({595, 250});
    EXPECT_EQ(button->CurrentLook(), Look::Pressed);
    Release({595, 250});
    EXPECT_EQ(clicks, 1);
    Frames(20);
    auto* content = canvas.Find("View/Content")->Rect();
    const float before = content->LocalPosition().y;
    Press({595, 250});
    Move({595, 280});
    Move({595, 300});
    Release({595, 300});
    // Still the one click of the tap: the drag added none.
    EXPECT_EQ(clicks, 1);
    EXPECT_GT(content->LocalPosition().y, before + 10);
}

}  // namespace
