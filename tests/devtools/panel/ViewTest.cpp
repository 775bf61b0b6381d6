// Widgets with which developers hide parts of the screen and measure the rate of frames.
#include "devtools/panel/Enabler.h"
#include "devtools/panel/ToggleSceneObject.h"
#include "engine/core/Clock.h"
#include "engine/ui/Label.h"
#include "foundation/config/ClientBaseConfig.h"
#include "support/ExpectedLog.h"
#include "support/UiTest.h"

namespace {

using engine::InputEvent;
using engine::Key;

class ViewTest : public UiTest {
  protected:
    static void KeyEvent(InputEvent::Kind what, Key key) { engine::Input::Feed({.What = what, .Key = key}); }
    static std::string Rate(const engine::Object& canvas) { return canvas.GetBelow<engine::Label>()->Text(); }
};

TEST_F(ViewTest, MeasuresTheRateOfFramesAtAnySpeed) {
    const engine::Object& canvas = Load("<widget name=\"Rate\"><FPS/><Label/></widget>");
    // Clears the label before the frames run, so the text of an earlier pass cannot be taken for a
    // new result.
    const auto pass = [&](float speed, float pause, int frames) {
        engine::Clock::SetSpeed(speed);
        engine::Clock::SetPause(pause);
        canvas.GetBelow<engine::Label>()->SetText("");
        Frames(frames, 1.0 / 60);
        return Rate(canvas);
    };
    // 62 frames of 1/60 s last 1.03 s. In the next pass 32 frames last 0.53 s, which is 1.07 s of
    // game time at double speed, yet the rate shown must stay 60.
    EXPECT_EQ(pass(1, 1, 62), "1000 x 500: 60.00 FPS");
    EXPECT_EQ(pass(2, 1, 32), "1000 x 500: 60.00 FPS");
    EXPECT_EQ(pass(1, 0, 100), "") << "nothing passes in a pause";
    EXPECT_EQ(pass(1, 1, 62), "1000 x 500: 60.00 FPS");
}

TEST_F(ViewTest, HidesTheRateIfTheOptionFpsIsOff) {
    engine::Object::Create("Configuration").Add<ClientBaseConfig>();
    ClientBaseConfig::SetOption("fps", "off");
    // Find also returns inactive objects, as the test with Hills relies on, so nothing found means
    // that the widget is gone and not just hidden.
    EXPECT_FALSE(Load("<widget name=\"Rate\"><FPS/><Label/></widget>").Find("Rate"));
}

TEST_F(ViewTest, HidesAllWidgetsWithControlAndG) {
    // ToggleGUI sits outside All, so it still hears the second press after All has been switched
    // off.
    const engine::Object& canvas = Load("<widget name=\"All\"/><widget><ToggleGUI GUI=\"All\"/></widget>");
    const engine::Object& all = *canvas.Find("All");
    const auto press = [&] {
        KeyEvent(InputEvent::Kind::KeyDown, Key::G);
        KeyEvent(InputEvent::Kind::KeyUp, Key::G);
        Frames(2);
        return all.IsActive();
    };
    EXPECT_TRUE(press());
    // Control is not released, so both presses below count as Control and G; the press above was G
    // alone and changed nothing.
    KeyEvent(InputEvent::Kind::KeyDown, Key::LeftControl);
    EXPECT_FALSE(press());
    EXPECT_TRUE(press());
}

TEST_F(ViewTest, HidesAnObjectAndFindsItAgain) {
    const engine::Object& canvas = Load(
        "<widget name=\"Hills\"/><widget name=\"Button\"><ToggleSceneObject "
        "GoName=\"Hills\"/><Enabler/></widget>");
    auto& toggle = *canvas.GetBelow<ToggleSceneObject>();
    toggle.Toggle();
    EXPECT_FALSE(canvas.Find("Hills")->IsActive());
    // The logged value is the state before the click: True as Hills gets hidden, False as it comes
    // back.
    EXPECT_TRUE(ExpectedLog::Has("TOGGLE: Hills - True"));
    toggle.Toggle();
    EXPECT_TRUE(canvas.Find("Hills")->IsActive());
    EXPECT_TRUE(ExpectedLog::Has("TOGGLE: Hills - False"));
    toggle.GoName = "Nobody";
    canvas.GetBelow<Enabler>()->DoClick();
    // Enabler shares its widget with the toggle, so this shows that DoClick switched off its own
    // object.
    EXPECT_FALSE(toggle.Host().IsActive());
}

}  // namespace
