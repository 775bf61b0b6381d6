/*
 * Tests how the root of the interface turns input and time into calls on screens, modal boxes and
 * elements. The screens and boxes here do little but note their calls in one shared list, and the
 * tests compare that list, order included. LoadBoard nests Board in Main and empties the list, so
 * a test sees only what it causes itself. TakeTold hands out the notes and clears them for the
 * next step.
 */
#include "engine/authored/Registry.h"
#include "gui/GuiTest.h"
#include "gui/screens/GUIRootSimple.h"

namespace {

using Names = std::vector<std::string>;

// Notes each call, but only once if the same call comes several times in a row, as it does during a hold.
struct BoardScreen : GUIScreen {
    bool WantsLongClicks = true;
    void Tell(const std::string& what) {
        if (Told().empty() || Told().back() != what) Told().push_back(what);
    }
    void DoClick() override { Tell("tap"); }
    // The answer tells the root whether the long tap was used. If it is declined, the press goes
    // on and its release still counts as a tap.
    bool DoLongClick() override {
        Tell("long tap");
        return WantsLongClicks;
    }
    // The first call is marked by initial and the last by a negative time, so initial has to be
    // asked first.
    void LongClickProgress(bool initial, float time, float) override {
        Tell(initial ? "progress begins" : time < 0 ? "progress ends" : "progress");
    }
    void DoHoldDown() override { Tell("hold"); }
    void StopHoldDown() override { Tell("let go"); }
    void OnTimerEachSecond() override { Tell(Host().Name() + " ticks"); }
    void AllModalClosed() override { Tell(Host().Name() + " is free"); }
};
AUTHORED(BoardScreen, GUIScreen, WantsLongClicks);

// A box that starts closed and registers with the root each time it is opened. It only notes that
// it was told to go back and does not close, so it stays on top until a test hides it.
struct TaleBox : GUIElement, IGUIModalScreen {
    void DoAwake() override { Host().SetActive(false); }
    void Open() {
        Host().SetActive(true);
        GUIRoot->RegisterModalScreen(*this);
    }
    void OnSubmit() override {}
    void OnBack() override { Told().push_back("back on " + Host().Name()); }
};
AUTHORED(TaleBox, GUIElement);

class RootTest : public GuiTest {
  protected:
    // End fills the lower right corner, 100 by 100, so a tap at (950, 50) meets the button and one
    // at (300, 300) the bare board.
    static void LoadBoard() {
        LoadGui(R"(
            <widget name="Main"><BoardScreen ScreenContent="MainContent"/><widget name="MainContent"/>
                <widget name="Board"><BoardScreen ScreenContent="BoardContent" HandleMouseInput="true" ShowBackButton="true"/>
                    <widget name="BoardContent"><widget name="End" anchor="right bottom" size="100 100"><Image/><Button/></widget></widget>
                </widget>
            </widget>
            <widget name="First"><TaleBox/></widget>
            <widget name="Second"><TaleBox/></widget>)");
        At("Board").Show();
        Frame();
        TakeTold();
    }
    static void Cancel(glm::vec2 at) {
        engine::Input::Feed({.What = engine::InputEvent::Kind::Cancel, .Position = at});
        Frame();
    }
    // A frame follows each half, so the key is seen going down and coming up in different frames.
    static void PressEscape() {
        engine::Input::Feed({.What = engine::InputEvent::Kind::KeyDown, .Key = engine::Key::Escape});
        Frame();
        engine::Input::Feed({.What = engine::InputEvent::Kind::KeyUp, .Key = engine::Key::Escape});
        Frame();
    }
};

TEST_F(RootTest, APressBecomesATapALongTapOrAHold) {
    struct Case {
        std::string What;
        int Frames = 0;  // of 0.02 s
        glm::vec2 To{300, 300};
        bool Accepts = true, Cancelled = false;
        Names Told{};
    };
    const glm::vec2 at{300, 300};
    // Three frames are 0.06 s, too short for progress to begin, and 70 are 1.4 s, enough for a
    // long tap. Moving by 100 or cancelling ends the press without a tap, but "let go" still
    // comes, so each hold is closed.
    const Case cases[] = {
        {"quick", 3, at, true, false, {"hold", "progress ends", "tap", "let go"}},
        {"moved", 3, {400, 300}, true, false, {"hold", "progress ends", "let go"}},
        {"long",
         70,
         at,
         true,
         false,
         {"hold", "progress begins", "hold", "long tap", "progress ends", "let go"}},
        {"long, declined",
         70,
         at,
         false,
         false,
         {"hold", "progress begins", "hold", "long tap", "progress ends", "hold", "progress ends", "tap",
          "let go"}},
        {"cancelled", 3, at, true, true, {"hold", "progress ends", "let go"}},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.What);
        LoadBoard();
        static_cast<BoardScreen&>(At("Board")).WantsLongClicks = one.Accepts;
        Press(at);
        Move(one.To);
        for (int i = 0; i < one.Frames; ++i) {
            Frame();
            // Progress and ticks come between the calls of a hold. Once they are taken out, the
            // next "hold" meets the last one and is not noted again, so the list stays short
            // however many frames pass.
            std::erase(Told(), "progress");
            std::erase_if(Told(), [](const std::string& told) { return told.ends_with("ticks"); });
        }
        one.Cancelled ? Cancel(one.To) : Release(one.To);
        Frames(3);
        Names heard;
        // Notes made since the last cleaning may still leave equal neighbours, which are merged
        // here.
        for (const std::string& told : TakeTold())
            if (!told.ends_with("ticks") && (heard.empty() || heard.back() != told)) heard.push_back(told);
        EXPECT_EQ(heard, one.Told);
        TearDown();
        SetUp();
    }
}

TEST_F(RootTest, APressBeforeThePlayerCanHaveSeenTheBoardCountsOnlyAsALongTap) {
    LoadBoard();
    // After Startle a press of 0.1 s is not heard as a tap of either kind, while one of 1.4 s
    // counts as one long tap. The 50 frames before each round let a second pass since the last.
    for (const auto& [frames, isHeard] : {std::pair(5, false), {70, true}}) {
        Frames(50);
        TakeTold();
        engine::Glance::Startle();
        Poke({300, 300});
        Frames(frames);
        Release({300, 300});
        const Names told = TakeTold();
        EXPECT_EQ(std::ranges::count(told, "long tap"), isHeard ? 1 : 0);
        EXPECT_EQ(std::ranges::count(told, "tap"), 0);
    }
}

TEST_F(RootTest, TheScreenOnWhichAPressBeganHearsItsEnd) {
    LoadBoard();
    Press({300, 300});
    // The screen changes while the button is still down and no release follows. The press is ended
    // all the same, and without a tap.
    At("Main").ShowNoAnimation();
    Frame();
    Names told = TakeTold();
    std::erase(told, "Main ticks");
    EXPECT_EQ(told, (Names{"hold", "progress ends", "let go"}));
}

TEST_F(RootTest, APressOnAWidgetDoesNotReachTheBoard) {
    LoadBoard();
    Tap({950, 50});
    EXPECT_EQ(TakeTold(), Names{});
    Tap({300, 300});  // also right after a button was pressed
    EXPECT_EQ(TakeTold(), (Names{"hold", "progress ends", "tap", "let go"}));
}

TEST_F(RootTest, BackGoesToTheTopmostBoxThenToTheScreen) {
    LoadBoard();
    auto& first = At<TaleBox>("First");
    auto& second = At<TaleBox>("Second");
    first.Open();
    second.Open();
    // Opening First again brings it back to the top instead of listing it twice: Second is now
    // next below it, and there is no third.
    first.Open();
    EXPECT_EQ(GUIRoot::Instance->GetActiveModalScreen(1), &second);
    EXPECT_EQ(GUIRoot::Instance->GetActiveModalScreen(2), nullptr);
    PressEscape();
    // With input off the second escape is ignored, so the list holds one note for two presses.
    GUIRoot::Instance->InputEnabled(false);
    PressEscape();
    GUIRoot::Instance->InputEnabled(true);
    EXPECT_EQ(TakeTold(), Names{"back on First"});
    first.Hide();
    // Second was still open when First was hidden, so the screens were not told that they are
    // free. Its destruction empties the list of boxes without telling them either.
    engine::Destroy(second.Host());  // without closing the box first
    Frame();
    EXPECT_FALSE(GUIRoot::Instance->HasActiveModalScreens());
    EXPECT_EQ(TakeTold(), Names{});
    // Closing the last box tells the current screen first and then its parent.
    first.Open();
    first.Hide();
    EXPECT_EQ(TakeTold(), (Names{"Board is free", "Main is free"}));
    // The back button of Board is in the upper left corner.
    Tap({25, 475});
    EXPECT_FALSE(At("Board").IsVisible());
}

TEST_F(RootTest, OnceASecondTheCurrentScreenAndItsParentsExceptTheTopmostTick) {
    LoadBoard();
    GUIRoot::Instance->OnTimerEachSecond.Add([] { Told().push_back("subscriber"); });
    // 48 frames are 0.96 s, room for one tick but not for two. Main is the topmost screen and
    // stays silent.
    Frames(48);
    EXPECT_EQ(TakeTold(), (Names{"Board ticks", "subscriber"}));
    Frame(3.5);
    Frames(3);
    EXPECT_EQ(TakeTold(), (Names{"Board ticks", "subscriber"})) << "no catching up";
}

TEST_F(RootTest, WidgetsWakeOnceAlsoWhenSomeDestroyOthers) {
    // Static, because a local struct cannot use the ordinary variables of its function. They are
    // set to 0 separately, so that a repeated run counts from the start.
    static int woken, started;
    woken = started = 0;
    struct Sleeper : GUIElement {
        void DoAwake() override {
            ++woken;
            EXPECT_TRUE(GUIRoot);
            // B destroys Victim before its turn to wake, so only A and B are counted. A is
            // inactive and is woken and started nevertheless.
            if (engine::Object* victim = Host().Find("Victim")) engine::Destroy(*victim);
        }
        void DoStart() override { ++started; }
    };
    static const engine::TypeBuilder<Sleeper> registered("Sleeper", "GUIElement");
    LoadGui(R"(<widget name="A" active="false"><Sleeper/></widget>
               <widget name="B"><Sleeper/><widget name="Victim"><Sleeper/></widget></widget>)");
    Frames(3);
    EXPECT_EQ(woken, 2);
    EXPECT_EQ(started, 2);
    // The copy wakes within the call, before a frame has passed, and has its scale at 1.
    Sleeper& copy = GUIElement::InstantiateElement(At<Sleeper>("A"), &At<UIFader>("Black").Host());
    EXPECT_EQ(woken, 3);
    EXPECT_EQ(copy.Host().Transform().LocalScale(), glm::vec3(1));
    Frames(3);
    EXPECT_EQ(started, 2) << "what is made later is not started";
}

TEST_F(RootTest, ASecondRootIsDestroyedAndAnErrorShowsTheBanner) {
    LoadBoard();
    const GUIRoot* first = GUIRoot::Instance.Get();
    engine::Object& other = engine::Object::Create("Other");
    other.Add<GUIRoot>();
    // The second root and its object are gone after this frame, so the object is looked up by name
    // and the reference is not used again.
    Frame();
    EXPECT_EQ(GUIRoot::Instance.Get(), first);
    EXPECT_EQ(engine::Object::FindActive("Other"), nullptr);
    EXPECT_EQ(engine::Object::FindActive("Banner"), nullptr);
    GUIRoot::Instance->ShowConnectionError("No connection");
    EXPECT_NE(engine::Object::FindActive("Banner"), nullptr);
}

}  // namespace
