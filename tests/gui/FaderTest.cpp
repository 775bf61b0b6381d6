/*
 * Checks that a fader brings a box, a cover or a plain image to its target opacity in time, and
 * what becomes of its callback. The tests start fades, let a measured time pass and compare
 * opacity, visibility and the number of calls. The recurring question is whether a new fade
 * replaces the running one, joins it or is finished at once.
 */
#include "engine/core/Clock.h"
#include "engine/ui/Image.h"
#include "gui/GuiTest.h"

namespace {

class FaderTest : public GuiTest {
  protected:
    static UIFader& LoadBox(bool active = true) {
        LoadGui(R"(<widget name="Parent"><widget name="Box"><CanvasGroup/><UIFader/></widget></widget>)");
        auto& box = At<UIFader>("Box");
        box.Host().SetActive(active);
        return box;
    }
    static float Alpha() { return At<engine::CanvasGroup>("Box").Alpha(); }
    // Adding 0.5 rounds to the nearest frame; 0.3 / 0.02 may come out just below 15 and would
    // otherwise lose a frame.
    static void Wait(double seconds) { Frames(static_cast<int>(seconds / 0.02 + 0.5)); }
    static UIFader::Callback Count(int& calls) {
        return [&calls] { ++calls; };
    }
};

TEST_F(FaderTest, AHiddenBoxFadesInWhileTheGameIsPaused) {
    UIFader& box = LoadBox(false);
    engine::Clock::SetPause(0);
    box.Fade(0, 0.3f, 0, 1, false);
    EXPECT_TRUE(box.Host().IsActive());
    EXPECT_EQ(Alpha(), 0);
    Wait(0.16);
    EXPECT_NEAR(Alpha(), 0.5f, 0.1f);
    Wait(0.2);
    EXPECT_EQ(Alpha(), 1);
    EXPECT_FALSE(box.IsFading());
}

TEST_F(FaderTest, AFadeWaitsForItsDelayAndEndsHidden) {
    UIFader& box = LoadBox();
    int calls = 0;
    // The arguments are delay, duration, target, whether to replace a running fade, and callback;
    // a longer form names the starting opacity before the target. This fade ends after 1 + 2 = 3
    // s, between the checks at 2.8 s and 3.1 s.
    box.Fade(1, 2, 0, true, Count(calls));
    Wait(0.9);
    EXPECT_EQ(Alpha(), 1);
    Wait(1.9);
    EXPECT_EQ(calls, 0);
    Wait(0.3);
    EXPECT_EQ(calls, 1);
    EXPECT_FALSE(box.Host().IsActive());
}

TEST_F(FaderTest, EveryCallbackComesOnceUnlessItsFadeIsReplaced) {
    UIFader& box = LoadBox();
    int there = 0, replaced = 0, last = 0, joined = 0, instant = 0;
    box.Fade(0, 0.25f, 1, true, Count(there));
    EXPECT_EQ(there, 1) << "it is there already";
    box.Fade(0, 0.25f, 0, true, Count(replaced));
    box.Fade(0, 0.25f, 1, 0, true, Count(last));
    // With false, a fade to the target that the running one already has is not started, and its
    // callback comes at once.
    box.Fade(0, 0.25f, 1, 0, false, Count(joined));
    EXPECT_EQ(joined, 1) << "nothing new begins";
    EXPECT_EQ(last, 0) << "the running fade is left alone";
    Wait(0.3);
    EXPECT_EQ(last, 1);
    EXPECT_EQ(replaced, 0);
    box.Fade(0, 0, 1, true, Count(instant));
    EXPECT_EQ(instant, 1);
    EXPECT_TRUE(box.IsVisible());
}

// The currency bar may be hidden and shown again in one frame, or a box may be shown again from its callback.
TEST_F(FaderTest, TheLastFadeOfAFrameCounts) {
    UIFader& box = LoadBox();
    box.Fade(0, 0.2f, 1, 0, true);
    box.Fade(0, 0.2f, 0, 1, true);
    Wait(0.3);
    EXPECT_TRUE(box.IsVisible());
    box.Fade(0, 0.2f, 1, 0, true);
    // False does not protect the running fade here, because the target is a different one.
    box.Fade(0, 0.2f, 0, 1, false);
    Wait(0.3);
    EXPECT_TRUE(box.IsVisible());
    // The callback comes as the box is about to end hidden. Hiding it after the call would undo
    // the new fade.
    box.Fade(0, 0.2f, 1, 0, true, [&box] { box.Fade(0, 0.2f, 0, 1, false); });
    Wait(0.5);
    EXPECT_TRUE(box.IsVisible());
}

TEST_F(FaderTest, SwitchingOffAParentEndsTheFade) {
    UIFader& box = LoadBox();
    int calls = 0;
    box.Fade(0, 1, 0, 0.5f, true, Count(calls));
    Wait(0.1);
    box.Host().Parent()->SetActive(false);
    // The fade jumps to its end: the callback comes and the opacity is the target 0.5, not the
    // 0.05 reached after 0.1 s.
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(Alpha(), 0.5f);
    EXPECT_TRUE(box.Host().IsActive());
    box.Host().Parent()->SetActive(true);
    Wait(0.1);
    EXPECT_EQ(Alpha(), 0.5f);
}

TEST_F(FaderTest, AnInactiveCoverFadesInOverTheWholeTime) {
    LoadGui(R"(<widget name="Night" active="false"><Image Color="#000000"/><UIFader/></widget>)",
            R"(TotalFader="Night")");
    int calls = 0;
    GUIRoot::Instance->FadeCurrentScreen(Count(calls), 1);
    Wait(0.5);
    // The image is opaque black, so a fade that began at its present opacity would have nothing
    // left to do.
    EXPECT_NEAR(At<UIFader>("Night").Opacity(), 0.5f, 0.05f);
    Wait(0.6);
    EXPECT_EQ(calls, 1);
    GUIRoot::Instance->UnFadeCurrentScreen(Count(calls));
    Wait(1.1);
    EXPECT_EQ(calls, 2);
    EXPECT_FALSE(At<UIFader>("Night").IsVisible());
}

TEST_F(FaderTest, WithoutAGroupTheGraphicFades) {
    LoadGui(R"(<widget name="Picture"><Image Color="#ff000080"/><UIFader/></widget>)");
    auto& picture = At<UIFader>("Picture");
    picture.SetOpacity(0.25f);
    // The opacity replaces the alpha of the colour; multiplying it with the 0x80 from the markup
    // would give about 0.125.
    EXPECT_EQ(picture.Host().Get<engine::Image>()->Color(), (engine::Color{1, 0, 0, 0.25f}));
}

}  // namespace
