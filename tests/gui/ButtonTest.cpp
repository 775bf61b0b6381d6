/*
 * Drives buttons, a hold button, a long-press area and a slider, and checks their tints, sounds,
 * scales and callbacks. Widgets are loaded from markup, then touched at screen points or switched
 * in code, and frames pass before a result is read. Callbacks land in the shared Told() list,
 * which TakeTold() empties, so a check covers just what came since the last one.
 */
#include "engine/authored/Registry.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "gui/GuiTest.h"
#include "gui/buttons/GUIButton.h"
#include "gui/buttons/GUIButtonHold.h"
#include "gui/buttons/GUISlider.h"

#include <algorithm>

namespace {

using Names = std::vector<std::string>;

struct Listener : engine::Component {
    void Hear(std::string what) { Told().push_back(what); }
};
// Registering Hear lets markup call it, so Click=".Hear(click)" puts "click" into Told().
AUTHORED(Listener, Component, Hear);

class ButtonTest : public GuiTest {};

TEST_F(ButtonTest, ATintCanCoverAllGraphicsOfAButton) {
    engine::Object& canvas = Load(R"(<widget name="Button" size="100 100"><Image/>
        <GUIButton TransitionSiblings="true"/>
        <widget name="Icon"><Image/></widget><widget name="Off" active="false"><Image/></widget></widget>)");
    auto* button = canvas.GetBelow<GUIButton>();
    engine::ColorBlock colors = button->Colors();
    colors.Disabled = {0.5f, 0.5f, 0.5f, 1};
    button->SetColors(colors);
    button->SetEnabled(false, true);
    // Parts::All takes in the inactive Off widget, which must get the tint as well.
    for (auto* image : canvas.GetAllBelow<engine::Image>(engine::Parts::All))
        EXPECT_EQ(image->Tint(), colors.Disabled);
    button->SetEnabled(true, false);
    Frames(2);
    EXPECT_GT(canvas.GetBelow<engine::Image>()->Tint().R, 0.5f);
    EXPECT_LT(canvas.GetBelow<engine::Image>()->Tint().R, 1) << "fades back";
    auto& other = engine::Object::Create("Other", &canvas, true).Add<engine::Image>();
    button->TargetGraphic = other;
    button->SetEnabled(false, true);
    EXPECT_EQ(other.Tint(), colors.Disabled) << "the target may change at any time";
}

TEST_F(ButtonTest, ADisabledButtonSoundsToo) {
    Load(
        R"xml(<widget name="Button" size="100 100"><Image/><Listener/><GUIButton Click=".Hear(click)"/></widget>)xml");
    auto& button = At<GUIButton>("Button");
    // 44100 samples at 44100 a second last one second, so the first TempAudio still exists when
    // the second tap is counted.
    button.ClickSound = engine::Sound::Of(std::vector<int16_t>(44100), 1, 44100);
    const auto sounds = [] {
        const auto roots = engine::Object::Roots();
        return std::count_if(roots.begin(), roots.end(),
                             [](auto* root) { return root->Name() == "TempAudio"; });
    };
    Tap({500, 250});
    EXPECT_EQ(sounds(), 1);
    button.SetEnabled(false, true);
    Tap({500, 250});
    EXPECT_EQ(sounds(), 2);
    button.PlayClickSound = false;
    Tap({500, 250});
    EXPECT_EQ(sounds(), 2);
    EXPECT_EQ(TakeTold(), Names{"click"});
}

TEST_F(ButtonTest, PulsingButtonsStayInStep) {
    Load(
        R"(<use template="ButtonPulsing" name="A" anchor="left middle"/><use template="ButtonPulsing" name="B"/>)");
    const auto size = [](const char* name) {
        return engine::Object::FindActive(std::string(name) + "/Face")->Transform().LocalScale().x;
    };
    Frames(10);
    Tap({100, 250});  // A returns to normal in the middle of B's beat
    Frames(3);
    // B must be clearly off its resting scale of 1, or two buttons standing still would pass as
    // being in step.
    EXPECT_GT(size("B"), 1.001f);
    EXPECT_NEAR(size("A"), size("B"), 0.005f);
    Frames(100);
    At<GUIButton>("A").SetInteractable(false);
    Frames(2);
    EXPECT_EQ(size("A"), 1);
}

TEST_F(ButtonTest, AHoldConfirmsOnceAndDrainsThreeTimesAsFast) {
    engine::Object& canvas =
        Load(R"(<widget size="100 100"><Image/><GUIButtonHold PressDuration="1" ProgressImage="Ring"/>
        <widget name="Ring" size="20 20"><Image Fill="Radial"/></widget></widget>)");
    auto* hold = canvas.GetBelow<GUIButtonHold>();
    auto* ring = canvas.GetAllBelow<engine::Image>()[1];
    int confirmed = 0;
    hold->Init([&confirmed] { ++confirmed; });
    Press({500, 250});
    Frames(29);
    EXPECT_NEAR(ring->FillAmount(), 0.6f, 0.03f);
    Release({500, 250});
    // Filling takes 0.02 a frame and draining 0.06, so about five draining steps bring 0.6 down to
    // 0.3.
    Frames(4);
    EXPECT_NEAR(ring->FillAmount(), 0.3f, 0.03f);
    Press({500, 250});
    Frames(120);
    Release({500, 250});
    EXPECT_EQ(confirmed, 1);
    hold->Clear();
    EXPECT_FALSE(ring->Host().IsActive());
}

TEST_F(ButtonTest, OnePressIsAClickOrALongPress) {
    Load(R"xml(<widget name="View" size="200 200"><Image/><ScrollView Content="Content"/>
        <widget name="Content" anchor="stretch top" size="0 600">
            <widget name="Row" anchor="center top" size="200 100"><Image/><Listener/>
                <LongPress onClick=".Hear(click)" onLongPress=".Hear(long)"/></widget>
        </widget></widget>)xml");
    const glm::vec2 at{500, 300};
    Press(at);
    // 14 frames are 0.28 s and make a click; the 39 frames of the next press are 0.78 s and make a
    // long press.
    Frames(14);
    Release(at);
    EXPECT_EQ(TakeTold(), Names{"click"});
    Press(at);
    Frames(39);
    EXPECT_EQ(TakeTold(), Names{"long"});
    // Letting go after a long press must add no click; the check at the end of the test would show
    // one.
    Release(at);
    Press(at);
    Move({700, 300});  // off the row
    Release({700, 300});
    Press(at);
    // The point is still within the row's first area, 250 to 350 in height, so it is the scrolling
    // that cancels this press, not leaving the row.
    Move({500, 330});  // scrolls
    Frames(50);
    Release({500, 330});
    EXPECT_EQ(TakeTold(), Names{});
}

TEST_F(ButtonTest, ASliderReportsPressesOnItsHandleAndItsBarSeparately) {
    engine::Object& canvas = Load(R"xml(<widget size="400 40"><Image/><GUISlider Handle="Handle"/>
        <GUISliderColorIfZero NormalColorValueZero="#ff0000"/><GUIRootSimple/>
        <widget name="Handle" anchor="left middle" size="40 40"><Image/></widget></widget>)xml");
    auto* slider = canvas.GetBelow<GUISlider>();
    slider->EventPointerDownOnBar.Add([](engine::PointerEvent) { Told().push_back("bar"); });
    slider->EventPointerDownOnHandle.Add([](engine::PointerEvent) { Told().push_back("handle"); });
    EXPECT_EQ(slider->Colors().Normal, engine::Color::White()) << "only a change to 0 counts";
    Tap({500, 250});
    EXPECT_EQ(slider->Value(), 0.5f);
    // The tap has brought the handle to the middle, so the same point now hits the handle instead
    // of the bar.
    Press({500, 250});
    // The bar spans x from 300 to 700; 250 is beyond its left end, and the value stops at 0.
    Move({250, 250});
    Release({250, 250});
    EXPECT_EQ(TakeTold(), (Names{"bar", "handle"}));
    EXPECT_EQ(slider->Value(), 0);
    EXPECT_EQ(slider->Colors().Normal, (engine::Color{1, 0, 0, 1}));
    slider->SetValue(0.1f);
    EXPECT_EQ(slider->Colors().Normal, engine::Color::White());
}

}  // namespace
