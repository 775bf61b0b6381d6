/*
 * Takes two screenshots with F9 and checks that the widgets named to the grabber are missing from
 * the pictures and return to their earlier state.
 */
#include "devtools/panel/ScreenGrabber.h"
#include "engine/data/Files.h"
#include "engine/render/Bitmap.h"
#include "engine/render/Window.h"
#include "support/ExpectedLog.h"
#include "support/UiTest.h"

namespace {

TEST_F(UiTest, ScreenshotsLeaveOutTheDevelopersWidgets) {
    engine::Window::Instance().Open({"test", {200, 100}, true});
    const engine::Object& canvas = Load(R"(<widget name="Blue"><Image Color="#0000FF"/></widget>
        <widget name="Red"><Image Color="#FF0000"/></widget><widget name="Hidden" active="false"/>
        <widget><ScreenGrabber DisableForScreenShot="Red; Hidden"/></widget>)");
    // The second press comes one frame after the first, and each must still give a file of its
    // own.
    for (int i = 0; i < 2; ++i) {
        engine::Input::Feed({.What = engine::InputEvent::Kind::KeyDown, .Key = engine::Key::F9});
        engine::Input::Feed({.What = engine::InputEvent::Kind::KeyUp, .Key = engine::Key::F9});
        Frame();
    }
    Frames(3);
    EXPECT_TRUE(canvas.Find("Red")->IsActive());
    // It was inactive before the screenshots, so restoring the widgets must not switch it on.
    EXPECT_FALSE(canvas.Find("Hidden")->IsActive());
    int pictures = 0;
    for (const std::string& name : engine::DataFolder().List()) {
        if (!name.starts_with("DM_Screen_")) continue;
        const auto picture = engine::Bitmap::Decode(*engine::DataFolder().Read(name));
        // This is the centre of the 200 x 100 window, where Red would cover Blue if it were still
        // shown.
        EXPECT_GT(picture->At(100, 50).B, 0.9F) << name;
        ++pictures;
    }
    EXPECT_EQ(pictures, 2);
    engine::Window::Instance().Close();
}

}  // namespace
