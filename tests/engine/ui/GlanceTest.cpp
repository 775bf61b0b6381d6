/*
 * Checks when a tap reaches a button that has just appeared, been uncovered or changed its
 * meaning, and when it is ignored. Each test lets frames pass, taps at a point and compares what
 * the Click handlers wrote into Heard. SetUp() puts one button over a larger one, and their
 * handlers write "box " or "below ", so an empty string means that the tap was ignored. Both the
 * place of the last touch and the time since a change count, so the order of taps and pauses
 * within a test matters. The last two tests load scroll views of their own.
 */
#include "engine/authored/Registry.h"
#include "engine/ui/Control.h"
#include "engine/ui/Glance.h"
#include "engine/ui/Image.h"
#include "engine/ui/LeadsOn.h"
#include "engine/ui/ScrollView.h"
#include "support/UiTest.h"

#include <string>
#include <utility>

namespace {

using namespace engine;

// A small button, the box, over a larger one. After CloseBoxByTap(), a tap on the box also hides it.
struct GlanceTest : UiTest {
    void SetUp() override {
        UiTest::SetUp();
        Canvas = &Load(R"xml(<widget name="Below" size="400 200"><Image/><Button/></widget>
                             <widget name="Box" size="100 100"><Image/><Button/></widget>)xml");
        Canvas->Find("Below")->Get<Button>()->Click.Add([this] { Heard += "below "; });
        Canvas->Find("Box")->Get<Button>()->Click.Add([this] { Heard += "box "; });
        // A second passes here, so that the widgets are no longer new when a test begins; some
        // tests tap at once.
        Frames(50);
    }
    Object& Box() const { return *Canvas->Find("Box"); }
    // Adds a second handler beside the one from SetUp(), so the tap that closes the box is still
    // heard as "box ".
    void CloseBoxByTap() {
        Box().Get<Button>()->Click.Add([this] { Box().SetActive(false); });
    }
    // Returns what this one tap has clicked: Heard is emptied before the wait and again on return.
    std::string TapAfter(double seconds, glm::vec2 at = {500, 250}) {
        Heard.clear();
        // A frame counts as 0.02 s and the cast drops a fraction, so 0.25 s gives 12 frames and 0
        // s gives none.
        Frames(static_cast<int>(seconds / 0.02));
        Poke(at);
        Release(at);
        return std::exchange(Heard, {});
    }
    Object* Canvas = nullptr;
    std::string Heard{};
};

TEST_F(GlanceTest, AWidgetThatATapUncoversTakesTapsAfterASecond) {
    CloseBoxByTap();
    struct Case {
        double Pause;
        float X;
        std::string Heard;  // for each tap: + if a button was clicked, else -
    };
    // At 0.25 s three taps in a row are ignored and the fourth, about a second after the box has
    // gone, is heard. The last case taps at 600, beside the box, where the lower button was in
    // view all along, so it is heard at once.
    for (const Case& taps : {Case{0.1, 505, "-------+++"},
                             {0.25, 505, "---+++"},
                             {0.45, 505, "--++"},
                             {0.7, 515, "-+"},
                             {1.1, 505, "+"},
                             {0.1, 600, "+"}}) {
        SCOPED_TRACE(std::to_string(taps.Pause) + " s apart at " + std::to_string(taps.X));
        Box().SetActive(true);
        // Closes the box and leaves the last touch at 500, so that 505 and 515 lie close to it.
        EXPECT_EQ(TapAfter(1.1), "box ");
        std::string heard;
        for (size_t i = 0; i < taps.Heard.size(); ++i)
            heard += TapAfter(taps.Pause, {taps.X, 250}).empty() ? '-' : '+';
        EXPECT_EQ(heard, taps.Heard);
    }
}

TEST_F(GlanceTest, AnUncoveredWidgetThatOnlyShowsWhatComesNextTakesTapsSooner) {
    CloseBoxByTap();
    Canvas->Find("Below")->Add<LeadsOn>();
    EXPECT_EQ(TapAfter(1.1), "box ");
    EXPECT_EQ(TapAfter(0.1), "") << "he can't have seen it";
    // At this pace the test above loses three taps; with LeadsOn the first one is heard.
    for (int i = 0; i < 3; ++i) EXPECT_EQ(TapAfter(0.25), "below ");
}

TEST_F(GlanceTest, AnUnchangedWidgetTakesEachTap) {
    for (int i = 0; i < 5; ++i) {
        EXPECT_EQ(TapAfter(0), "box ");
        EXPECT_EQ(TapAfter(0, {560, 250}), "below ") << "a neighbour that was there before";
    }
    // No frame runs between the two calls, so the box counts as unchanged and needs no pause.
    Box().SetActive(false);
    Box().SetActive(true);  // as in a list that is filled again
    EXPECT_EQ(TapAfter(0), "box ");
}

TEST_F(GlanceTest, AWidgetThatAppearsByItselfTakesNoTapsAtFirst) {
    for (const auto& [seconds, heard] : {std::pair(0.1, ""), {0.4, "box "}}) {
        // The result is not needed. This tap moves the last touch away from the box, and then 0.4
        // s are enough for it.
        TapAfter(1, {350, 250});
        Frames(100);
        Box().SetActive(false);
        Frames(100);
        Box().SetActive(true);
        EXPECT_EQ(TapAfter(seconds), heard) << seconds << " s later, from elsewhere";
    }
    for (const auto& [seconds, heard] : {std::pair(0.9, ""), {1.1, "box "}}) {
        Box().SetActive(false);
        // Puts the last touch where the box is about to appear; there 0.9 s are too short and 1.1
        // s are enough.
        EXPECT_EQ(TapAfter(1.1), "below ");
        Frames(100);
        Box().SetActive(true);
        EXPECT_EQ(TapAfter(seconds), heard) << seconds << " s later, where the finger lies";
    }
    Frames(100);
    Box().SetActive(false);
    EXPECT_EQ(TapAfter(0.4), "") << "what it has covered is new as well";
    EXPECT_EQ(TapAfter(0.6), "below ");
    Frames(100);
    // Nothing has changed at 350, yet the next tap is ignored: after Startle() even a widget that
    // was long in view counts as new.
    Glance::Startle();
    EXPECT_EQ(TapAfter(0.2, {350, 250}), "");
}

// A card that is selected by the first tap and bought by the second.
struct Goods : Component, MeansSomething {
    bool IsSelected = false;
    void Select() { IsSelected = true; }
    // What counts is the change from 0 to 1. Selecting again leaves it at 1, so later taps need no
    // new pause.
    size_t Meaning(glm::vec2) const override { return IsSelected ? 1 : 0; }
};
AUTHORED(Goods, Component, Select);

TEST_F(GlanceTest, AWidgetWithANewMeaningCountsAsNew) {
    Box().Add<Goods>();
    Box().Get<Button>()->Click.Add([this] { Box().Get<Goods>()->Select(); });
    EXPECT_EQ(TapAfter(1), "box ");
    EXPECT_EQ(TapAfter(0.4), "");
    EXPECT_EQ(TapAfter(0.6), "box ");
    EXPECT_EQ(TapAfter(0), "box ") << "the third potion";

    Box().Get<Button>()->SetInteractable(false);
    EXPECT_EQ(TapAfter(1), "");
    Box().Get<Button>()->SetInteractable(true);
    EXPECT_EQ(TapAfter(0.4), "") << "it could not be used when he last touched it";
    EXPECT_EQ(TapAfter(0.6), "box ");
    Box().Get<Button>()->SetInteractable(false);  // while its order is under way
    Frames(5);
    Box().Get<Button>()->SetInteractable(true);
    EXPECT_EQ(TapAfter(0.2), "");
    // Being disabled counts even if nobody taps meanwhile: after 100 frames, as after 5, a tap 0.2
    // s after the return is ignored.
    Box().Get<Button>()->SetInteractable(false);
    Frames(100);
    Box().Get<Button>()->SetInteractable(true);
    EXPECT_EQ(TapAfter(0.2), "");
}

TEST_F(GlanceTest, AMeaningThatChangesDuringAPressCancelsTheTap) {
    Box().Add<Goods>();
    Frames(50);
    Press({500, 250});
    // A press alone clicks nothing. The meaning goes from 0 to 1 before the release, so the click
    // is dropped.
    Box().Get<Goods>()->Select();  // without a tap
    Release({500, 250});
    EXPECT_EQ(Heard, "");
    EXPECT_EQ(TapAfter(1.1), "box ");
}

TEST_F(GlanceTest, ANewListCanBeScrolledAtOnce) {
    Object& canvas = Load(R"xml(<widget name="View" size="200 200"><Image/><ScrollView Content="Content"/>
        <widget name="Content" anchor="stretch top" size="0 600"><Image/><Button/></widget></widget>)xml");
    const float before = canvas.Find("View/Content")->Rect()->LocalPosition().y;
    Poke({500, 250});
    // The new button does not look pressed, while the same touch can already scroll the list.
    EXPECT_EQ(canvas.GetBelow<Button>()->CurrentLook(), Look::Normal);
    for (int i = 1; i < 6; ++i) Move({500, 250 + 20 * i});
    EXPECT_GT(canvas.Find("View/Content")->Rect()->LocalPosition().y, before + 50);
    Release({500, 350});
}

TEST_F(GlanceTest, RowsThatAScrollUncoversTakeTapsAtOnce) {
    Object& canvas = Load(R"xml(<widget name="View" size="200 200"><Image/><ScrollView Content="Content"/>
        <widget name="Content" anchor="stretch top" size="0 600">
            <widget name="Upper" anchor="stretch top" size="0 300"><Image/><Button/></widget>
            <widget name="Lower" anchor="stretch bottom" size="0 300"><Image/><Button/></widget>
        </widget></widget>)xml");
    for (const std::string name : {"Upper", "Lower"})
        canvas.Find("View/Content/" + name)->Get<Button>()->Click.Add([this, name] { Heard += name; });
    EXPECT_EQ(TapAfter(1), "Upper");
    Poke({500, 250});
    // Lifts the content by about 300, the height of a row, so that Lower comes to lie where Upper
    // was tapped.
    for (int i = 1; i < 6; ++i) Move({500, 250 + 60 * i});
    Release({500, 550});
    EXPECT_EQ(TapAfter(0.35), "Lower") << "though he taps where he has tapped before";
}

}  // namespace
