/*
 * Loads a small layout and checks which controls Finger::Controls() finds, in which order and with
 * which middle point. Reached() turns the result into one line of names.
 */
#include "engine/app/Finger.h"
#include "support/UiTest.h"

namespace {

class FingerTest : public UiTest {
  protected:
    static std::string Reached() {
        std::string names;
        // For a path without a slash, rfind gives npos, and npos + 1 wraps to 0, so the whole path
        // is kept.
        for (const auto& each : engine::Finger::Controls())
            names += each.Path.substr(each.Path.rfind('/') + 1) + " ";
        return names;
    }
};

TEST_F(FingerTest, FindsControlsThatAreActiveAndNotCovered) {
    // The image inside Free belongs to the button and does not count as a cover. Curtain comes
    // later and lies over the corner of Covered. Info lies on Row, yet both are found.
    Load(R"(
        <widget name="Free" anchor="left bottom" size="100 100"><Image/><Button/><widget name="Text"><Image/></widget></widget>
        <widget name="Deaf" anchor="left top" size="100 100"><Image/><Button Interactable="false"/></widget>
        <widget name="Hidden" anchor="left middle" size="100 100" active="false"><Image/><Button/></widget>
        <widget name="Covered" anchor="right top" size="100 100"><Image/><Button/></widget>
        <widget name="Outside" anchor="right bottom" size="100 100" pos="400 0"><Image/><Button/></widget>
        <widget name="Row" anchor="center bottom" size="300 100"><Image/><ClickEvents/>
            <widget name="Info" anchor="right middle" size="60 60"><Image/><Button/></widget>
        </widget>
        <widget name="Curtain" anchor="right top" size="200 200"><Image/></widget>)");
    EXPECT_EQ(Reached(), "Free Row Info ");
    const auto controls = engine::Finger::Controls();
    EXPECT_EQ(controls.front().Middle, glm::vec2(50, 50));
}

}  // namespace
