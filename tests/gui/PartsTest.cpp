/*
 * Tests small building blocks of screens, each on markup of its own: range filters, lines,
 * hovering, scaling, switching, links, toasts, shades and text templates. Most tests load widgets,
 * change one input, let frames pass and read the result from the widget. The range filter needs
 * more and has a fixture that builds a row of options and notes each change of the range. A frame
 * without a given time lasts 0.02 s, on which the waiting times rest.
 */
#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "gui/GuiTest.h"
#include "gui/elements/ColorGroup.h"
#include "gui/elements/EnableInContext.h"
#include "gui/elements/FilterRangeInt.h"
#include "gui/elements/ImageColorModifier.h"
#include "gui/follow/GUIHover.h"
#include "gui/follow/GUILookAndStretch.h"
#include "gui/resolution/StretchScaler.h"
#include "gui/text/RichTextLinkHandler.h"
#include "gui/text/TextTemplate.h"

// The small parts that screens are made of.
namespace {

using engine::Object;
using Names = std::vector<std::string>;

class PartsTest : public GuiTest {};

class RangeTest : public GuiTest {
  protected:
    void SetUp() override {
        GuiTest::SetUp();
        std::string options;
        std::string names;
        // Each option hands its own number to the handlers of Row, which is how the filter learns
        // where a press or drag is. The options stand side by side, 100 wide.
        for (int i = 0; i < 5; ++i) {
            const std::string n = std::to_string(i);
            names += "Option" + n + ";";
            std::string bindings;
            for (const auto& [event, operation] :
                 {std::pair{"Down", "OnPressDown"}, {"Up", "OnPressUp"}, {"Enter", "OnPointerEnter"}})
                bindings += std::string(" ") + event + "=\"Row." + operation + "(" + n + ")\"";
            options += "<widget name=\"Option" + n + "\" anchor=\"left middle\" pos=\"" +
                       std::to_string(i * 100) + " 0\" size=\"100 100\"><Image/><PointerEvents" + bindings +
                       "/><DragEvents Begin=\"Row.OnBeginDrag(" + n + ")\" End=\"Row.OnEndDrag(" + n +
                       ")\"/></widget>";
        }
        // Drops the separator after the last name, which would otherwise announce one more option.
        names.pop_back();
        Load(
            "<widget name=\"Wake\"><GUIRootSimple/><widget name=\"Row\"><FilterRangeInt VisualObject=\"Row\" "
            "ColorInactive=\"#000\" FilterOptions=\"" +
            names + "\"/>" + options + "</widget></widget>");
        _row = &At<FilterRangeInt>("Row");
        // Notes the range as it is when the event comes, so a test sees both how often the filter
        // reported and what it held at that time.
        _row->OnFilterChanged.Add([this] { Told().push_back(Range()); });
        _row->Host().SetActive(true);
        Frame();
    }
    std::string Range() const {
        return std::to_string(_row->ValueMin()) + "-" + std::to_string(_row->ValueMax());
    }
    // The middle of an option: number 2 begins at 200 and is 100 wide, so its middle is at 250.
    // The height is half of the 500 of the window.
    static glm::vec2 Option(int n) { return {50 + 100 * n, 250}; }
    static void Drag(int from, int to) {
        Press(Option(from));
        // Passes over every option on the way, so that each gets its enter event: from 3 to 1 the
        // pointer visits 3, 2 and 1. If both ends are the same the loop is skipped and one move
        // stays on the option.
        for (int at = from; at != to; at += to > from ? 1 : -1) Move(Option(at));
        Move(Option(to));
        Frame();
        Release(Option(to));
    }
    FilterRangeInt* _row = nullptr;
};

TEST_F(RangeTest, DragsAndTapsChooseARange) {
    EXPECT_EQ(Range(), "0-4");
    EXPECT_FALSE(_row->IsChanged());
    // The range is ordered by value and not by direction, so a drag from 3 to 1 gives 1-3 and the
    // way back changes nothing. A change is reported once, at whatever number of options the
    // pointer crossed.
    Drag(3, 1);
    EXPECT_EQ(TakeTold(), Names{"1-3"});
    Drag(1, 3);
    EXPECT_EQ(TakeTold(), Names{}) << "the same range again";
    Tap(Option(2));
    EXPECT_EQ(TakeTold(), Names{"2-2"});
    EXPECT_EQ(At<engine::Image>("Option1").Color(), engine::Color::Black());
    // Option 2 is already the whole range. Choosing it again opens the range to 0-4, and the end
    // of the drag must not narrow it once more.
    Drag(2, 2);
    EXPECT_EQ(TakeTold(), Names{"0-4"});
    EXPECT_EQ(Range(), "0-4") << "also after the end of a small drag";
    EXPECT_EQ(At<engine::Image>("Option1").Color(), engine::Color::White());
}

TEST_F(PartsTest, ALineReachesFromItsPlaceToItsTarget) {
    Load(R"(<widget name="From" size="10 10"/><widget name="To" size="10 10"/>
            <widget name="Line" size="10 10"><GUILookAndStretch FollowTargetRect="From" LookTargetRect="To"
                                                               StretchWidth="8" MinLength="50"/></widget>)");
    struct Case {
        glm::vec2 To;
        float Angle, Length;
    };
    // Angles count against the clock from straight up, so a target to the right is at 270. The
    // last target is only 20 away, and the line keeps its minimum length of 50.
    const Case cases[] = {{{0, 100}, 0, 100}, {{0, -100}, 180, 100}, {{100, 0}, 270, 100}, {{0, 20}, 0, 50}};
    Object& line = At<GUILookAndStretch>("Line").Host();
    for (const Case& one : cases) {
        Object::FindActive("To")->Rect()->SetAnchoredPosition(one.To);
        Frame();
        // An angle of 0 may come back as slightly less than 0 or than 360. The shift by 0.1 moves
        // the wrap away from the expected values, so both come out close to 0.1.
        EXPECT_NEAR(std::fmod(line.Transform().LocalAngles().z + 360.1f, 360), one.Angle + 0.1f, 0.01f);
        EXPECT_EQ(line.Rect()->Size(), glm::vec2(8, one.Length));
    }
    // Both ends are now at the same place.
    Object::FindActive("To")->Rect()->SetAnchoredPosition({0, 0});
    Frame();
    EXPECT_EQ(line.Rect()->Size(), glm::vec2(8, 50)) << "no direction: it stays as it was";
}

TEST_F(PartsTest, HoveringStopsInAPauseAndSpinningDoesNot) {
    Load(R"(<widget name="Cloud" pos="10 20" size="10 10"><GUIHover Amp="5 0" Speed="3 0"/></widget>
            <widget name="Wheel" size="10 10"><Rotate Speed="90"/></widget>)");
    const Object& cloud = *Object::FindActive("Cloud");
    Frames(10);
    EXPECT_NE(cloud.Rect()->AnchoredPosition().x, 10);
    // The place and the angle are read after the pause began, so that only what happens during it
    // is compared. In 25 frames, half a second, the wheel turns by 45 degrees at 90 a second.
    engine::Clock::SetPause(0);
    const glm::vec2 stopped = cloud.Rect()->AnchoredPosition();
    const float turned = Object::FindActive("Wheel")->Transform().LocalAngles().z;
    Frames(25);
    EXPECT_EQ(cloud.Rect()->AnchoredPosition(), stopped);
    EXPECT_NEAR(Object::FindActive("Wheel")->Transform().LocalAngles().z - turned, 45, 0.1f);
}

TEST_F(PartsTest, AWidgetScalesWithAStretchedOneOnceItsWidthIsKnown) {
    Load(R"(<widget name="Stretched" size="300 10"/>
            <widget name="Card" size="10 10"><CanvasGroup/><StretchScaler BaseWidth="200" StretchObject="Stretched" CanvasGroup="Card"/></widget>)");
    auto& scaler = At<StretchScaler>("Card");
    // The scale is the width of the other widget over the base width, 300 / 200 = 1.5. The group
    // is visible by then, and OnTakenBack sets its alpha to 0 again.
    Frames(2);
    EXPECT_EQ(scaler.Host().Transform().LocalScale().x, 1.5f);
    EXPECT_EQ(scaler.CanvasGroup->Alpha(), 1);
    scaler.OnTakenBack();
    EXPECT_EQ(scaler.CanvasGroup->Alpha(), 0);
}

TEST_F(PartsTest, AWidgetIsAsLargeAsItsParentHolds) {
    Load(R"(<widget name="Room" size="400 100"><widget name="Row" size="200 100"><Fits/></widget></widget>)");
    // The smaller of the two ratios decides, so that neither side sticks out. A room of 400 by 100
    // gives min(2, 1) = 1, one of 300 by 200 gives min(1.5, 2) = 1.5, and one of 100 by 200 gives
    // 0.5.
    const auto scale = [] { return Object::FindActive("Row")->Transform().LocalScale().x; };
    EXPECT_EQ(scale(), 1);
    Object::FindActive("Room")->Rect()->SetSizeDelta({300, 200});
    Frames(1);
    EXPECT_EQ(scale(), 1.5f);
    Object::FindActive("Room")->Rect()->SetSizeDelta({100, 200});
    Frames(1);
    EXPECT_EQ(scale(), 0.5f);
}

TEST_F(PartsTest, ObjectsAreSwitchedByPanelContextAndSlider) {
    Load(R"(<widget name="Panel"><MimickActive Objects="Far"/></widget><widget name="Far"/>
            <widget name="Hero"><widget name="Board"><EnableInContext/></widget>
                                <widget name="Shown"><EnableInContext Context="ModelDisplay"/></widget></widget>
            <widget name="Bar" size="100 10"><Slider Fill="Fill"/><SliderModifier/><widget name="Fill"><Image/></widget></widget>)");
    // The search skips inactive objects, so finding nothing means that the object is off.
    const auto isActive = [](const char* name) { return Object::FindActive(name) != nullptr; };
    Object::FindActive("Panel")->SetActive(false);
    EXPECT_FALSE(isActive("Far"));
    Object& hero = *Object::FindActive("Hero");
    // The call takes the parent and reaches the widgets below it, also those that are off: the
    // second call has to wake Board again. Board names no context and is shown in InGame.
    EnableInContext::UpdateContext(hero, ContextType::ModelDisplay);
    EXPECT_TRUE(isActive("Shown") && !isActive("Board"));
    EnableInContext::UpdateContext(hero, ContextType::InGame);
    EXPECT_TRUE(isActive("Board") && !isActive("Shown"));
    EXPECT_FALSE(At<engine::Image>("Fill").IsOn()) << "an empty slider shows no sliver";
    At<engine::Slider>("Bar").SetValue(0.1f);
    EXPECT_TRUE(At<engine::Image>("Fill").IsOn());
}

TEST_F(PartsTest, ATappedLinkCallsItsCallback) {
    Load(
        R"(<widget name="Text" anchor="left middle" size="900 60"><ClickEvents Click="Text.Click"/><RichTextLinkHandler/>
        <Label Text="I agree to the &lt;link=&quot;tos&quot;&gt;Terms&lt;/link&gt; and &lt;link=&quot;other&quot;&gt;more&lt;/link&gt;."/></widget>)");
    auto& links = At<RichTextLinkHandler>("Text");
    auto& label = At<engine::Label>("Text");
    // Taps the middle of a character that belongs to a link. T occurs once within the links, in
    // "Terms", and o once, in "more"; the same letters in the plain text are passed over.
    const auto tapOn = [&label](char32_t first) {
        for (const auto& character : label.Laid().Characters)
            if (character.Link >= 0 && character.Character == first) {
                // The space of a character is measured from the corner of the label, so the corner
                // is added before the point is taken to the world, where the tap is made.
                const glm::vec2 at = character.Space.Center() + label.Host().Rect()->Local().Min;
                Tap(glm::vec2(label.Host().Transform().ToWorld({at, 0})));
            }
    };
    links.SetLinkCallback("tos", [] { Told().push_back("terms"); });
    // Of the three taps only the first meets a link with a callback. The second finds a link
    // without one, which is logged with its name and text, and the third lies outside the links.
    tapOn(U'T');
    tapOn(U'o');
    Tap({5, 250});
    EXPECT_EQ(TakeTold(), Names{"terms"});
    EXPECT_TRUE(ExpectedLog::Has("LINK: other / more"));
    links.Clear();
    tapOn(U'T');
    EXPECT_EQ(TakeTold(), Names{});
}

TEST_F(PartsTest, AToastStaysIfItIsWantedAgainWhileItLeaves) {
    Load(R"(<widget name="Toast" size="100 40"><CanvasGroup/><Animator Controller="Toast"/></widget>
            <widget name="Banner" size="100 40"><CanvasGroup/><Animator Controller="Banner"/></widget>)");
    auto& toast = At<engine::Animator>("Toast");
    Frames(50);
    // Hiding is called off after 0.1 s, while it is still under way. The toast must come back to
    // full alpha and not run on to the end, where it would be switched off.
    toast.SetBool("Hide", true);
    Frames(5);
    toast.SetBool("Hide", false);
    Frames(50);
    EXPECT_EQ(toast.Host().Get<engine::CanvasGroup>()->Alpha(), 1);
    toast.SetBool("Hide", true);
    Frames(50);
    EXPECT_FALSE(toast.Host().IsActive());
    // The banner was loaded together with the toast and has by now had 255 frames, about 5 s,
    // without being told to hide.
    Frames(100);
    EXPECT_FALSE(At<engine::Animator>("Banner").Host().IsActive()) << "the banner goes by itself";
}

TEST_F(PartsTest, AShadeHasItsOwnLightnessAndSaturation) {
    Load(R"(<widget name="Plain"><ImageColorModifier/><widget><Image/></widget></widget>
            <widget name="Shade"><ImageColorModifier Lightness="0.5" Saturation="-1"/><widget><Image/></widget></widget>)");
    const auto shown = [](const char* name) {
        // Pure red has a lightness of 0.5. Saturation -1 leaves gray, so red and green become
        // equal, and the lightness rises halfway to white, to 0.75. Alpha is passed on as it is.
        At<ImageColorModifier>(name).SetColor({1, 0, 0, 0.5f});
        return At<ImageColorModifier>(name).Graphic()->Color();
    };
    const engine::Color plain = shown("Plain"), shade = shown("Shade");
    EXPECT_NEAR(plain.R, 1, 1e-5f);
    EXPECT_NEAR(plain.G, 0, 1e-5f);
    EXPECT_EQ(plain.A, 0.5f);
    EXPECT_NEAR(shade.R, 0.75f, 1e-5f);
    EXPECT_NEAR(shade.G, 0.75f, 1e-5f);
}

TEST_F(PartsTest, EveryVariableOfATemplateIsReplaced) {
    Load(
        R"(<widget name="Panel"><widget name="A"><Label/><TextTemplate Text="$VERB a card for $ or $N2"/></widget>
            <widget name="B" active="false"><Label Text="off"/><TextTemplate Text="$X"/></widget></widget>)");
    // The replacement holds a dollar sign itself. It must go in as plain text and not be replaced
    // again. Labels on inactive widgets, such as B, are left alone.
    TextTemplate::ApplyToChildren(*Object::FindActive("Panel"), "$1 Create");
    EXPECT_EQ(At<engine::Label>("A").Text(), "$1 Create a card for $1 Create or $1 Create");
    EXPECT_EQ(At<engine::Label>("B").Text(), "off");
}

}  // namespace
