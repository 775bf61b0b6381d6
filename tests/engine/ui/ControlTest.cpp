/*
 * Sends presses, moves and releases to widgets loaded from XML and checks who hears them and how
 * controls react. The listeners write to one shared string, which a test reads and empties between
 * steps, so both the order and the receiver of events are compared. Other tests read looks, tints,
 * pictures, slider values and scroll positions after a gesture, or ask directly which object lies
 * at a point. Points are in pixels from the bottom left, and centred widgets lie around (500,
 * 250). Fades and scrolling need frames to pass before their result can be read.
 */
#include "engine/animation/Animator.h"
#include "engine/authored/Registry.h"
#include "engine/render/Bitmap.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Control.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
#include "support/UiTest.h"

namespace {

using namespace engine;

// Shared by all listeners, so that the order of events between different widgets can be seen too.
std::string heard;

// Writes each event it gets, with Name in front to tell several ears apart. Click is no pointer
// event: it is written only when a control calls it through a path such as .Click in the XML.
struct Ear : Component, HearsPress, HearsEnter {
    std::string Name{};
    void Click() { heard += Name + "click "; }
    void OnPointerDown(const PointerEvent&) override { heard += Name + "down "; }
    void OnPointerUp(const PointerEvent&) override { heard += Name + "up "; }
    void OnPointerEnter(const PointerEvent&) override { heard += Name + "enter "; }
    void OnPointerExit(const PointerEvent&) override { heard += Name + "exit "; }
};
// Name is listed so that the XML can set it, Click so that a control's event can call it.
AUTHORED(Ear, Component, Name, Click);

// Sits on the widget where a drag starts and writes the end as "drop", also when the finger is
// over another widget by then.
struct DragEar : Component, HearsDrag {
    void OnDragBegin(const PointerEvent&) override { heard += "drag "; }
    void OnDragEnd(const PointerEvent&) override { heard += "drop "; }
    bool DragCancelsClick() const override { return false; }
};
AUTHORED(DragEar, Component);

class ControlTest : public UiTest {
  protected:
    void SetUp() override {
        UiTest::SetUp();
        // The string outlives the fixture, so events left by an earlier test would otherwise be
        // counted here.
        heard.clear();
    }
    // Returns the events since the last call and leaves the string empty.
    static std::string Heard() { return std::exchange(heard, {}); }
};

// Above covers 450 to 550 across and Below 300 to 700, so the middle belongs to both and 350 to
// Below alone.
TEST_F(ControlTest, ATapIsHeardInOrderAndOnlyOnTheTopmost) {
    Load(
        R"xml(<widget name="Below" size="400 400"><Image/><Button Click=".Click"/><Ear Name="below:"/></widget>
               <widget name="Above" size="100 100"><Image/><Button Click=".Click"/><Ear/></widget>)xml");
    Press({500, 250});
    EXPECT_EQ(Heard(), "enter down ");
    Release({500, 250});
    EXPECT_EQ(Heard(), "up click exit ");
    // The finger leaves the widget while pressed. The release still reaches the widget that was
    // pressed, after its exit, but no click follows.
    Press({500, 250});
    Move({900, 250});
    Release({900, 250});
    EXPECT_EQ(Heard(), "enter down exit up ");
    Tap({350, 250});
    EXPECT_EQ(Heard(), "below:enter below:down below:up below:click below:exit ");
}

TEST_F(ControlTest, AQuickTapWithinOneFrameIsNotLost) {
    Load(R"xml(<widget size="100 100"><Image/><Button Click=".Click"/><Ear/></widget>)xml");
    Frames(20);
    // Both events are queued before a frame runs, so the press is already over when the engine
    // first looks at it.
    Input::Feed({.What = InputEvent::Kind::Press, .Position = {500, 250}});
    Input::Feed({.What = InputEvent::Kind::Release, .Position = {500, 250}});
    Frames(3);
    EXPECT_EQ(Heard(), "enter down up click exit ");
}

// The part has an ear but no button. The click belongs to the button around it, whose path
// Part.Click leads back down to the ear, so "click" in the result proves that the outer button
// acted.
TEST_F(ControlTest, APressOnAPartAlsoClicksTheButtonAroundIt) {
    Load(R"xml(<widget size="400 400"><Image/><Button Click="Part.Click"/>
                   <widget name="Part" size="100 100"><Image/><Ear/></widget></widget>)xml");
    Tap({500, 250});
    EXPECT_EQ(Heard(), "enter down up click exit ");
}

TEST_F(ControlTest, APressSelectsItsControlAndAPressElsewhereClearsTheSelection) {
    Object& canvas = Load(R"xml(<widget name="Catcher"><TouchArea/></widget>
                                <widget name="Button" size="100 100"><Image/><Button/></widget>)xml");
    Tap({500, 250});
    EXPECT_EQ(Selection::Current(), canvas.Find("Button"));
    Tap({10, 10});
    EXPECT_EQ(Selection::Current(), nullptr);
}

// A disabled button hears the pointer but does not click, and it still covers what lies below it.
TEST_F(ControlTest, DisabledControlsDoNotActButAreStillHit) {
    Object& canvas =
        Load(R"xml(<widget name="Below"><TouchArea/><ClickEvents Click=".Click"/><Ear Name="below:"/></widget>
        <widget name="Group"><CanvasGroup Interactable="false"/>
            <widget size="100 100"><Image/><Button Click=".Click"/><Ear/></widget></widget>)xml");
    Tap({500, 250});
    EXPECT_EQ(Heard(), "enter down up exit ");
    EXPECT_EQ(canvas.GetBelow<Button>()->CurrentLook(), Look::Disabled);
    // Once the group takes no touches the same tap passes through to the widget below.
    canvas.Find("Group")->Get<CanvasGroup>()->SetTakesTouches(false);
    Frames(15);
    Tap({500, 250});
    EXPECT_EQ(Heard(), "below:enter below:down below:up below:click below:exit ");
}

TEST_F(ControlTest, AGroupDisablesItsButtonsOnlyWhileItIsSwitchedOn) {
    Object& canvas = Load(R"xml(<widget name="Group"><CanvasGroup Interactable="false"/>
            <widget size="100 100"><Image/><Button><Colors Disabled="#FFFFFF80"/></Button></widget></widget>)xml");
    auto* group = canvas.GetBelow<CanvasGroup>();
    for (const bool on : {false, true}) {
        group->SetOn(on);
        Frames(10);
        // The disabled colour's alpha 80 is 128 of 255, about 0.502, hence the tolerance of 0.01.
        // A group that is switched off, and later one that is destroyed, must leave the tint at 1.
        EXPECT_NEAR(canvas.GetBelow<Image>()->Tint().A, on ? 0.5f : 1, 0.01f);
    }
    Destroy(*group);
    Frames(10);
    EXPECT_EQ(canvas.GetBelow<Image>()->Tint().A, 1);
}

// The look of a button changes the image's tint and leaves its colour alone, so the red set in the
// XML survives the press.
TEST_F(ControlTest, TintFadesInRealTimeAndLeavesTheColour) {
    Object& canvas = Load(R"xml(<widget size="100 100"><Image Color="#ff0000"/><Button/></widget>)xml");
    auto* image = canvas.GetBelow<Image>();
    Press({500, 250});
    Frames(10);
    EXPECT_NEAR(image->Tint().R, 0.78f, 0.001f);
    EXPECT_EQ(image->Color(), (Color{1, 0, 0, 1}));
    Release({500, 250});
    Frames(10);
    EXPECT_EQ(image->Tint(), Color::White());
    // The image is destroyed while its fade still has a second to go. The frames that follow only
    // have to pass without the fade reaching for the lost image.
    image->FadeTint(Color::Black(), 1);
    Destroy(*image);
    Frames(10);
}

// Setting one colour in the XML must not reset the others. The last check makes sure that the
// standard pressed colour is not plain white, since the comparison before it would then prove
// little.
TEST_F(ControlTest, AButtonHasTheStandardColourWhereItsTemplateSetsNone) {
    Object& canvas = Load(R"xml(<widget><Button><Colors Disabled="#ff0000"/></Button></widget>)xml");
    const ColorBlock& colors = canvas.GetBelow<Button>()->Colors();
    EXPECT_EQ(colors.Disabled, (Color{1, 0, 0, 1}));
    EXPECT_EQ(colors.Pressed, ColorBlock::Standard().Pressed);
    EXPECT_NE(colors.Pressed, Color::White());
}

// The animator's states are found by the name of the look, so the controller here needs just the
// two that a press and a release lead to.
TEST_F(ControlTest, AnAnimatedButtonPlaysTheStateOfItsLook) {
    Object& canvas =
        Load(R"xml(<widget size="100 100"><Image/><Button Mode="Animation"/><Animator/></widget>)xml");
    auto* animator = canvas.GetBelow<Animator>();
    animator->SetController(Controller::Read(
        ParseNode("<controller><layer><state name=\"Normal\"/><state name=\"Pressed\"/></layer></controller>",
                  "looks.xml")));
    Press({500, 250});
    EXPECT_TRUE(animator->IsIn("Pressed"));
    Release({500, 250});
    EXPECT_TRUE(animator->IsIn("Normal"));
}

TEST_F(ControlTest, AButtonWithPicturesShowsTheOneForItsLook) {
    // The pictures for other looks are found by adding a suffix such as _pressed to the name of
    // the normal one.
    for (const char* name : {"stone", "stone_pressed", "stone_disabled"}) {
        auto picture = Sprite::Pack(Bitmap(4, 4), name);
        Sprite::Name(name, picture);
    }
    Object& canvas =
        Load(R"xml(<widget name="Button" size="100 100"><Image Sprite="stone"/><Button Mode="Pictures"/>
        <widget name="Text"><Image/></widget></widget>)xml");
    auto* image = canvas.GetBelow<Image>();
    Press({500, 250});
    EXPECT_EQ(image->Sprite()->Title, "stone_pressed");
    Release({500, 250});
    EXPECT_EQ(image->Sprite()->Title, "stone");
    image->Host().Get<Button>()->SetInteractable(false);
    // Copied while the button is disabled. The copy must still find its way back to the normal
    // picture when it is enabled.
    Object& copy = Copy(image->Host(), &canvas);
    copy.Get<Button>()->SetInteractable(true);
    EXPECT_EQ(copy.Get<Image>()->Sprite()->Title, "stone")
        << "a copy of a button that can't be used can be used";
    Frames(10);
    EXPECT_LT(canvas.Find("Button/Text")->Get<Image>()->Tint().A, 1) << "what lies on it fades";
}

// The slider covers 400 to 600 across, so a press at 500 is half of the range: 10 + 0.5 * 10 = 15.
// A finger far to the right is held at the maximum.
TEST_F(ControlTest, ASliderFollowsTheFingerWithinItsRange) {
    Object& canvas = Load(R"xml(<widget size="200 20"><Image/><Slider Minimum="10" Maximum="20" Fill="Fill"/>
        <widget name="Fill" anchor="stretch stretch"/></widget>)xml");
    auto* slider = canvas.GetBelow<Slider>();
    EXPECT_EQ(slider->Value(), 10);
    Press({500, 250});
    EXPECT_FLOAT_EQ(slider->Value(), 15);
    Move({900, 250});
    Release({900, 250});
    EXPECT_EQ(slider->Value(), 20);
}

// The view covers 150 to 350 upwards and shows 200 of 600 pixels, which leaves 400 to scroll. The
// row fills the top 100, so the press at 300 lands on its button. Position 1 is the top and 0 the
// bottom.
TEST_F(ControlTest, ADragThatScrollsCancelsTheClick) {
    Object& canvas = Load(R"xml(<widget name="View" size="200 200"><Image/><ScrollView Content="Content"/>
        <widget name="Content" anchor="stretch top" size="0 600">
            <widget name="Row" anchor="center top" size="200 100"><Image/><Button Click=".Click"/><Ear/></widget>
        </widget></widget>)xml");
    auto* view = canvas.GetBelow<ScrollView>();
    EXPECT_EQ(view->Position(), glm::vec2(0, 1));
    Press({500, 300});
    EXPECT_EQ(canvas.GetBelow<Button>()->CurrentLook(), Look::Pressed);
    // Forty pixels turn the press into a scroll: the button gets its "up" at once and no click
    // comes at the release.
    Move({500, 340});
    EXPECT_EQ(Heard(), "enter down up ") << "the press is over";
    EXPECT_EQ(canvas.GetBelow<Button>()->CurrentLook(), Look::Normal);
    Move({500, 340});
    Move({500, 341});
    Release({500, 341});
    EXPECT_EQ(Heard(), "exit ");
    // The finger has gone up 41 of the 400 pixels, so the position is near 0.8975. The tolerance
    // of 0.02 is worth 8 pixels.
    EXPECT_NEAR(view->Position().y, 1 - 41.f / 400, 0.02f);
    Frames(200);
    view->SetVertical(0);
    // At the top the content's upper edge is 100 above the view's middle; scrolled to the end it
    // is 400 higher.
    EXPECT_FLOAT_EQ(canvas.Find("View/Content")->Rect()->LocalPosition().y, 500);
    // A row outside the view is not hit.
    EXPECT_EQ(Pointer::Hit({500, 480}), nullptr);
}

TEST_F(ControlTest, AWidgetIsHitOnlyWhileItHasAGraphic) {
    Object& widget = *Load(R"xml(<widget name="Widget"/>)xml").Find("Widget");
    EXPECT_EQ(Pointer::Hit({500, 250}), nullptr);
    auto& image = widget.Add<Image>();
    EXPECT_EQ(Pointer::Hit({500, 250}), &widget);
    Destroy(image);
    // The frame is needed because the destroyed image is tested for only after it has run. Adding
    // an image above took effect without one.
    Frame();
    EXPECT_EQ(Pointer::Hit({500, 250}), nullptr);
}

// Of two canvases with equal order the one loaded or switched on last is in front. A higher Order
// then outranks that.
TEST_F(ControlTest, TheCanvasThatIsDrawnLastIsHitFirst) {
    Object& first = Load(R"xml(<widget><Image/></widget>)xml");
    Object& second = Load(R"xml(<widget><Image/></widget>)xml");
    EXPECT_EQ(Pointer::Hit({500, 250}), second.Child(0));
    first.SetActive(false);
    first.SetActive(true);
    EXPECT_EQ(Pointer::Hit({500, 250}), first.Child(0));
    second.Get<Canvas>()->Order = 1;
    EXPECT_EQ(Pointer::Hit({500, 250}), second.Child(0));
}

TEST_F(ControlTest, ACanvasFillsTheScreenWhereverItsParentIs) {
    Object& canvas =
        Load(R"xml(<widget name="Corner" anchor="left bottom" size="10 10"><Image/></widget>)xml");
    Object& section = Object::Create("section");
    // The parent is moved aside and turned edge on. The corner widget must nevertheless stay at
    // the screen's bottom left.
    canvas.SetParent(&section);
    section.Transform().SetLocalPosition({300, 0, 20});
    section.Transform().SetLocalAngles({0, 90, 0});
    Frame();
    EXPECT_EQ(Pointer::Hit({5, 5}), canvas.Find("Corner"));
}

TEST_F(ControlTest, AScrollViewIgnoresPositionsThatAreNotFiniteAndClipsWhileItIsOff) {
    Object& canvas = Load(R"xml(<widget name="View" size="200 200"><ScrollView Content="Content"/>
        <widget name="Content" anchor="stretch top" size="0 600"><Image/></widget></widget>)xml");
    auto* view = canvas.GetBelow<ScrollView>();
    RectTransform& content = *canvas.Find("View/Content")->Rect();
    for (const float wrong : {NAN, INFINITY, -INFINITY}) view->SetVertical(wrong);
    EXPECT_EQ(view->Position(), glm::vec2(0, 1));

    // Pulls the content down although it is at its top already, which takes the position beyond 1
    // for as long as the finger holds it.
    Press({500, 250});
    Move({500, 200});
    Move({500, 150});
    EXPECT_GT(view->Position().y, 1) << "pulled too far";
    view->SetOn(false);
    content.Host().SetActive(false);
    content.Host().SetActive(true);  // as in a list that is filled again
    // The content is 600 high and reaches past this point, but the view ends at 150. Only clipping
    // keeps it from being hit, and that has to work while the view is off and for content switched
    // on meanwhile.
    EXPECT_EQ(Pointer::Hit({500, 100}), nullptr);
    Release({500, 150});
    view->SetOn(true);
    Frames(100);
    EXPECT_EQ(view->Position(), glm::vec2(0, 1)) << "the drag has ended with it";

    // Content as high as the view leaves nothing to scroll. Any position then reads as 1, and the
    // upper edge stays 100 above the middle.
    content.SetHeight(200);
    for (const float position : {0.f, 0.5f, NAN}) view->SetVertical(position);
    EXPECT_EQ(view->Position(), glm::vec2(0, 1));
    EXPECT_EQ(content.LocalPosition().y, 100);
}

TEST_F(ControlTest, AListFliesOnAsFastAsTheFingerLeftIt) {
    Object& canvas = Load(R"xml(<widget name="View" size="300 300"><Image/><ScrollView Content="Rows"/>
        <widget name="Rows" anchor="stretch top" size="0 9000"/></widget>)xml");
    const auto place = [&] { return canvas.Find("View/Rows")->Rect()->AnchoredPosition().y; };
    // With no rest the list must travel more than 300 pixels beyond the place where it was held.
    // After 50 frames of a still finger it must not move at all. The 8700 pixels of scrolling
    // leave room for both rounds.
    for (const int rest : {0, 50}) {
        Press({500, 150});
        for (int i = 1; i <= 8; ++i) Move({500, 150 + 20 * i});
        const float held = place();
        Frames(rest);
        Release({500, 310});
        Frames(200);
        if (rest == 0)
            EXPECT_GT(place(), held + 300);
        else
            EXPECT_EQ(place(), held);
    }
}

TEST_F(ControlTest, AFingerStopsTheListThatFliesOn) {
    Object& canvas = Load(R"xml(<widget name="View" size="300 300"><Image/><ScrollView Content="Rows"/>
        <widget name="Rows" anchor="stretch top" size="0 9000"/></widget>)xml");
    Press({500, 150});
    for (int i = 1; i <= 8; ++i) Move({500, 150 + 20 * i});
    Release({500, 310});
    Frames(3);
    // Pressed three frames after the release, while the list is still moving. The place is read
    // after the press and must be the same 50 frames later.
    Press({500, 150});
    const float held = canvas.Find("View/Rows")->Rect()->AnchoredPosition().y;
    Frames(50);
    EXPECT_EQ(canvas.Find("View/Rows")->Rect()->AnchoredPosition().y, held);
}

// The target hears enter while something is dragged over it, but no down or up, because the press
// began elsewhere. The drop comes before its exit.
TEST_F(ControlTest, ADragOntoAnotherWidgetDropsThere) {
    Load(R"xml(<widget anchor="left middle" size="200 200"><Image/><DragEar/></widget>
               <widget anchor="right middle" size="200 200"><Image/><Ear Name="target:"/></widget>)xml");
    Press({100, 250});
    Move({500, 250});
    Move({900, 250});
    Release({900, 250});
    EXPECT_EQ(Heard(), "drag target:enter drop target:exit ");
}

}  // namespace
