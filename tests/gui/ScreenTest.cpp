/*
 * Builds small trees of nested screens from authored text and checks which of them show, which is
 * current and which calls they get as the user moves about. TaleScreen notes each call it hears in
 * the shared Told() list, which TakeTold() hands over and empties, so a test drops old notes
 * before the step that it judges. Shows and hides may need time for an animator or for a change of
 * section, so most steps are followed by some frames. TownStories plays seeded random walks on a
 * larger tree and checks only the state in which each walk comes to rest.
 */
#include "engine/authored/Registry.h"
#include "gui/GuiTest.h"
#include "gui/boxes/ModalCustom.h"
#include "gui/screens/GUIElementHidden.h"

#include <random>

namespace {

using Names = std::vector<std::string>;

// Notes each call that it gets, with its name.
struct TaleScreen : GUIScreen {
    // The name of the screen whose noted calls fail, or empty for none. It is static and outlives
    // a test, so whoever sets it has to clear it again.
    static inline std::string Broken;
    // When set, this screen takes the place of the authored default child; when empty, the base
    // class decides.
    engine::Ref<GUIScreen> Chosen{};
    GUIScreen* CurrentDefaultChildScreen() override {
        return Chosen ? Chosen.Get() : GUIScreen::CurrentDefaultChildScreen();
    }
    // The note is taken before the failure, so a broken screen still leaves a trace of the call
    // that failed.
    void Tell(const std::string& what) {
        Told().push_back(Host().Name() + " " + what);
        if (Host().Name() == Broken) engine::Fail("it is broken");
    }
    void OnShow(bool wasVisible) override { Tell(wasVisible ? "shown again" : "shown"); }
    void OnHide(bool wasVisible) override { Tell(wasVisible ? "hidden" : "hidden unseen"); }
    void OnSceneShow() override { Tell("has its section"); }
    void OnSceneHide() override { Tell("has left its section"); }
    void AllModalClosed() override { Tell("free of boxes"); }
};
AUTHORED(TaleScreen, GUIScreen);

struct Options : GUIElementHidden {
    void OnHideFromScreen() override { Told().push_back("options saved"); }
};
AUTHORED(Options, GUIElementHidden);

// A modal box that is not a ModalCustom, for the case in which a box has to stay open when its
// widget hides.
struct HostBox : GUIElement, IGUIModalScreen {
    void OnSubmit() override {}
    void OnBack() override {}
};
AUTHORED(HostBox, GUIElement);

// A screen with an animator takes 0.18 s to hide; one without is gone at once.
std::string Screen(const std::string& name, const std::string& fields, const std::string& children = {},
                   bool animated = false) {
    // The content widget gets the name that ScreenContent refers to: "Map" yields "MapContent".
    // Child screens lie beside the content, not in it, and so directly below their parent screen.
    return "<widget name=\"" + name + "\"><TaleScreen ScreenContent=\"" + name + "Content\" " + fields +
           "/>" + (animated ? "<CanvasGroup/><Animator Controller=\"Screen\" Unscaled=\"true\"/>" : "") +
           "<widget name=\"" + name + "Content\"><Image TakesTouches=\"false\"/></widget>" + children +
           "</widget>";
}

class ScreenTest : public GuiTest {
  protected:
    // Main > Home (default) > News (default), Map;   Main > Shop > Gems
    static void LoadTown(bool animated = false) {
        LoadGui(Screen(
            "Main", "DefaultChildScreen=\"Home\"",
            Screen("Home", "DefaultChildScreen=\"News\" ShowBackButton=\"true\"",
                   Screen("News", "ShowBackButton=\"true\"", "", animated) +
                       Screen("Map", "ShowBackButton=\"true\"", "", animated),
                   animated) +
                Screen("Shop", "ShowBackButton=\"true\" SceneManager=\"Arena\"",
                       Screen("Gems", "ShowBackButton=\"true\" BackClickToParent=\"true\"", "", animated),
                       animated)));
        // Drops what the screens noted while loading, so that each test starts with an empty list.
        TakeTold();
    }
    // The names come in this fixed order, parents before their children, whatever the order in
    // which the screens were shown.
    static Names Visible() {
        Names names;
        for (const char* name : {"Main", "Home", "News", "Map", "Shop", "Gems"})
            if (At(name).IsVisible()) names.emplace_back(name);
        return names;
    }
};

// The notes run from the child up: News hears of the show before Home. Main becomes visible as
// well, but notes nothing.
TEST_F(ScreenTest, AShowDescendsToTheDeepestDefaultChild) {
    LoadTown();
    EXPECT_EQ(Visible(), Names{});
    At("Home").Show();
    EXPECT_EQ(Current(), "News");
    EXPECT_EQ(Visible(), (Names{"Main", "Home", "News"}));
    EXPECT_EQ(TakeTold(), (Names{"News shown", "Home shown"}));
    At("News").Show();
    EXPECT_EQ(TakeTold(), Names{}) << "showing the current screen does nothing";
}

// Home is the parent of both News and Map, so it stays and hears nothing. Gems lies in the section
// of Shop, and the change of section takes frames even without animators.
TEST_F(ScreenTest, AnotherBranchHidesTheOldOneBelowTheSharedParent) {
    LoadTown();
    At("News").Show();
    TakeTold();
    At("Map").Show();
    EXPECT_EQ(Visible(), (Names{"Main", "Home", "Map"}));
    EXPECT_EQ(TakeTold(), (Names{"News hidden", "Map shown"}));
    At("Gems").Show();
    Frames(40);
    EXPECT_EQ(Visible(), (Names{"Main", "Shop", "Gems"}));
}

// Home is visible already, so it is shown with wasVisible true. Map is noted last because its
// animator needs time, while without one the old screen is noted as hidden before the new one is
// shown.
TEST_F(ScreenTest, ShowingAParentAgainHidesOnlyWhatIsNotItsDefault) {
    LoadTown(true);
    At("Map").Show();
    Frames(20);
    TakeTold();
    At("Home").Show();
    Frames(20);
    EXPECT_EQ(Current(), "News");
    EXPECT_EQ(Visible(), (Names{"Main", "Home", "News"}));
    EXPECT_EQ(TakeTold(), (Names{"News shown", "Home shown again", "Map hidden"}));
}

// Back on Map leads to News because Home shows its default child again. Gems has
// BackClickToParent, so its click goes on to Shop.
TEST_F(ScreenTest, BackHidesAScreenOrAsksItsParent) {
    LoadTown();
    At("Home").Show();
    At("Map").Show();
    At("Map").ClickBack();
    EXPECT_EQ(Current(), "News");
    At("Gems").Show();
    Frames(40);
    At("Gems").ClickBack();  // hides its parent Shop and shows Main, which leads to News
    Frames(40);
    EXPECT_EQ(Current(), "News");
    EXPECT_EQ(Visible(), (Names{"Main", "Home", "News"}));
}

TEST_F(ScreenTest, AParentThatIsStillLeavingComesBackWithItsChild) {
    LoadTown(true);
    At("Home").Show();
    Frames(20);
    At("Shop").Show();
    Frames(15);  // the section has changed, Home still slides out or has just gone
    At("News").Show();
    Frame();
    At("Shop").Show();
    Frame();
    At("Map").Show();  // before Home has hidden
    Frames(60);
    EXPECT_EQ(Current(), "Map");
    EXPECT_EQ(Visible(), (Names{"Main", "Home", "Map"}));
    // Visible() alone would not tell a screen that has arrived from one that hangs halfway.
    EXPECT_FALSE(At("Home").InTransition());
}

TEST_F(ScreenTest, BackDoesNothingWhileTheScreenThatItLeadsToIsLeaving) {
    LoadTown(true);
    // Home can now be found only through CurrentDefaultChildScreen(), as the field is emptied on
    // the next line. Back therefore has to ask the method.
    static_cast<TaleScreen&>(At("Main")).Chosen = At("Home");
    At("Main").DefaultChildScreen = nullptr;
    // Without a section of its own, Shop need not wait for the black cover, so it is there while
    // Home still leaves.
    At("Shop").SceneManager = nullptr;
    At("Home").Show();
    Frames(60);
    At("Shop").Show();
    GUIRoot::Instance->ClickBackKey();  // Home is still leaving
    Frames(60);
    EXPECT_EQ(Visible(), (Names{"Main", "Shop"}));
    GUIRoot::Instance->ClickBackKey();
    Frames(60);
    EXPECT_EQ(Visible(), (Names{"Main", "Home", "News"}));
}

TEST_F(ScreenTest, ShowFromHereLetsBackLeadToTheLastScreen) {
    LoadTown();
    // Takes a step on a screen through a pointer to the method, lets it settle for 30 frames and
    // returns the name of the screen that is then current.
    const auto go = [](const char* screen, void (GUIScreen::*way)()) {
        (At(screen).*way)();
        Frames(30);
        return Current();
    };
    go("Shop", &GUIScreen::Show);
    go("Map", &GUIScreen::ShowFromHere);
    EXPECT_EQ(go("Map", &GUIScreen::ClickBack), "Shop");
    EXPECT_EQ(Visible(), (Names{"Main", "Shop"}));
    // The same screen shown with a plain Show() forgets the way back to Shop, so back ends on the
    // default, News.
    go("Map", &GUIScreen::Show);
    EXPECT_EQ(go("Map", &GUIScreen::ClickBack), "News") << "back is as it always is";
    // Back on Gems also hides its parent Shop, and still leads to the screen from which Gems was shown.
    At<TaleScreen>("Main").Chosen = &At("Map");
    go("News", &GUIScreen::Show);
    go("Gems", &GUIScreen::ShowFromHere);
    // Main would now lead to Map, its Chosen, so ending on News shows that the remembered screen
    // goes before the default.
    EXPECT_EQ(go("Gems", &GUIScreen::ClickBack), "News");
}

TEST_F(ScreenTest, AScreenThatIsLeavingCanBeShownAgain) {
    LoadTown(true);
    At("Gems").Show();
    Frames(60);
    At("Map").Show();
    Frames(3);
    // Hiding a screen that is already on its way out must not change the current one.
    At("Shop").Hide();  // Shop slides out already
    EXPECT_EQ(Current(), "Map");
    Frames(60);
    At("News").Show();
    Frame();
    At<engine::Animator>("Home").SetOn(false);  // Home is gone at once, while Map still slides out
    At("Gems").Show();
    At("Map").Show();
    Frames(60);
    EXPECT_EQ(Visible(), (Names{"Main", "Home", "Map"}));
}

TEST_F(ScreenTest, DelayedCallsOfAScreenEndWhenItBeginsToLeave) {
    LoadTown(true);
    At("Gems").Show();
    Frames(60);
    int calls = 0;
    // The delay of 0.05 s is shorter than the 0.18 s for which a screen slides out, so the call
    // would fall due during the slide if leaving did not drop it.
    At("Gems").CallLater(0.05, [&] { ++calls; });
    At("Map").Show();  // Shop slides out, with Gems on it
    Frames(60);
    EXPECT_EQ(calls, 0);
}

// Gems is given only five frames before Map is asked for, so the hiding of Home is cut short. News
// must still go, though its parent comes back.
TEST_F(ScreenTest, ScreensLeftOpenByAnEarlierShowAreHiddenWithTheNext) {
    LoadTown(true);
    At("Home").Show();
    Frames(100);
    At("Gems").Show();
    Frames(5);
    At("Map").Show();  // shows Home again, on which News is still open
    Frames(100);
    EXPECT_EQ(Visible(), (Names{"Main", "Home", "Map"}));
}

TEST_F(ScreenTest, ShowWhenFreeWaitsUntilTheSameScreenHasFinishedHiding) {
    LoadTown(true);
    At("Map").Show();
    Frames(20);
    At("News").Show();
    Frame();
    TakeTold();
    At("Map").Show();
    Frames(20);
    EXPECT_EQ(Current(), "News") << "a plain show does nothing while it leaves";
    At("Map").Show();
    Frames(20);
    At("News").Show();
    Frame();
    TakeTold();
    At("Map").ShowWhenFree();
    // The second request must not add a second show: the notes below hold "Map shown" once. News
    // comes last because it starts to slide out only when Map appears.
    At("Map").ShowWhenFree();
    Frames(40);
    EXPECT_EQ(TakeTold(), (Names{"Map hidden", "Map shown", "News hidden"}));
    EXPECT_EQ(Current(), "Map");
}

TEST_F(ScreenTest, BackOnATabDoesNothingUntilItsParentMayGo) {
    LoadTown(true);
    // Removes the section so that the black cover plays no part and only the leaving of Home can
    // hold up the back key.
    At("Shop").SceneManager = nullptr;
    At("Home").Show();
    Frames(100);
    At("Gems").Show();
    Frames(3);
    GUIRoot::Instance->ClickBackKey();  // Home is still leaving
    Frames(100);
    EXPECT_EQ(Current(), "Gems") << "else it would stay without hearing taps";
    GUIRoot::Instance->ClickBackKey();
    Frames(100);
    EXPECT_EQ(Visible(), (Names{"Main", "Home", "News"}));
}

// What a player can do on ten animated screens: go back, and press buttons that lead to any screen but Main,
// also while others come or leave. The seed decides the steps.
class TownStories : public GuiTest {
  protected:
    // All screens of the town except Main. The array's size bounds the random pick, so a new place
    // needs no other change in Tell().
    static constexpr const char* Places[] = {"Home", "News", "Map",  "Area", "Shop",
                                             "Gems", "Gold", "Deck", "Edit"};

    // With sections, Map lies in Arena and Deck in Forge, while Home and Shop name none. All ten
    // screens are animated, which also gives each the CanvasGroup that Wrong() reads without a
    // check.
    static void LoadTown(bool sections) {
        const auto screen = [](const char* name, const std::string& fields, const std::string& below = {}) {
            return Screen(name, "ShowBackButton=\"true\" " + fields, below, true);
        };
        const std::string arena = sections ? "SceneManager=\"Arena\"" : "";
        const std::string forge = sections ? " SceneManager=\"Forge\"" : "";
        const std::string tab = "BackClickToParent=\"true\"";
        LoadGui(Screen(
            "Main", "DefaultChildScreen=\"Home\"",
            Screen("Home", "", "", true) + screen("Map", arena, screen("Area", "")) +
                screen("Shop", "DefaultChildScreen=\"Gems\"", screen("Gems", tab) + screen("Gold", tab)) +
                screen("Deck", "DefaultChildScreen=\"News\"" + forge,
                       screen("News", tab) + screen("Edit", "")),
            true));
        // The town settles before and after the first show, so the first story starts from rest.
        Frames(120);
        At("Home").Show();
        Frames(120);
    }
    static std::string Tell(unsigned seed) {
        // The standard fixes the numbers of mt19937, and plain remainders are used instead of a
        // library distribution, so a seed gives the same steps everywhere.
        std::mt19937 chance(seed);
        std::string story = "from " + Current();
        for (unsigned steps = 1 + chance() % 4; steps > 0; --steps) {
            if (chance() % 4 == 0) {
                GUIRoot::Instance->ClickBackKey();
                story += ", back";
            } else {
                const char* place = Places[chance() % std::size(Places)];
                At(place).Show();
                story += std::string(", ") + place;
            }
            // About a third of the steps get no frame at all, so that the next tap comes at once;
            // the others get 0 to 20. A story reads like "from Home, Gems +0, back +7".
            const int frames = chance() % 3 == 0 ? 0 : static_cast<int>(chance() % 21);
            Frames(frames);
            story += " +" + std::to_string(frames);
        }
        return story;
    }
    // Lists the faults. Only the current screen and its parents may show. They have to show fully, in their
    // own section, and without the black cover.
    static std::string Wrong() {
        const GUIScreen& current = *GUIScreen::CurrentActiveScreen();
        std::string wrong;
        for (GUIScreen* screen : GUIRoot::Instance->Host().GetAllBelow<GUIScreen>(engine::Parts::All)) {
            // With Gems as the current screen, Gems, Shop and Main are wanted, and a visible Home
            // is reported as "Home shows too".
            const bool wanted = screen == &current || current.IsBelow(*screen);
            const std::string name = screen->Host().Name();
            if (screen->IsVisible() != wanted) wrong += name + (wanted ? " is missing; " : " shows too; ");
            if (screen->InTransition()) wrong += name + " hangs; ";
            if (wanted && screen->Host().Get<engine::CanvasGroup>()->Alpha() < 1)
                wrong += name + " is pale; ";
        }
        if (GUIRoot::Instance->SceneFader->IsVisible()) wrong += "black; ";
        const Vane::SceneManager* section = current.RealSceneManager();
        // A screen without a section accepts whichever one is on, so there is nothing to compare.
        if (section && !(GUIRoot::CurrentSceneManager == section)) wrong += "another section; ";
        return wrong;
    }
};

TEST_F(TownStories, AnyTapsEndWithOneScreen) {
    for (const bool sections : {false, true}) {
        LoadTown(sections);
        // Each story starts where the last one ended, because the town is loaded once for all
        // seeds. To repeat a failure, the seeds before it have to run too.
        for (unsigned seed = 0; seed < 1500; ++seed) {
            const std::string story = Tell(seed);
            Frames(100);
            const std::string wrong = Wrong();
            ASSERT_EQ(wrong, "") << "seed " << seed << (sections ? " with sections " : " ") << story
                                 << ", now " << Current();
            // Nobody reads the notes here; without this they would pile up over all the stories.
            Told().clear();
        }
        // The second town needs a fresh start. The last SetUp() leaves a state that the
        // framework's own TearDown() can end.
        TearDown();
        SetUp();
    }
}

TEST_F(ScreenTest, ASectionChangesBehindABlackScreen) {
    LoadTown();
    Frames(110);  // the black screen of the start fades out
    At("Home").Show();
    TakeTold();
    At("Shop").Show();
    Frame();
    // After one frame Shop is under way, but the old section is still on: it changes only once the
    // cover is black.
    EXPECT_TRUE(At("Shop").InTransition());
    EXPECT_EQ(GUIRoot::CurrentSceneManager->Host().Name(), "Village");
    Frames(14);
    // The children of Home are told with wasVisible false, even News, which was showing. The old
    // section is left before the new one is entered, and Shop is shown last.
    EXPECT_EQ(TakeTold(), (Names{"News hidden unseen", "Map hidden unseen", "Home hidden",
                                 "News has left its section", "Shop has its section", "Shop shown"}));
    EXPECT_EQ(GUIRoot::CurrentSceneManager->Host().Name(), "Arena");
    EXPECT_FALSE(At<Vane::SceneManager>("Village").Host().IsActive());
    Frames(20);
    EXPECT_FALSE(At<UIFader>("Black").IsVisible());
}

TEST_F(ScreenTest, AScreenThatWaitsForItsSectionGivesWayToTheNext) {
    struct Case {
        std::string Next, Section;
    };
    for (const Case& next : {Case{"Map", "Village"}, Case{"Main", "Village"}}) {
        SCOPED_TRACE(next.Next);
        // Each case gets its own town, as the one before ended in the section of Shop.
        TearDown();
        SetUp();
        LoadTown();
        Frames(110);
        At("Map").Show();
        At("Home").Show();
        At("Shop").Show();
        // Five frames are too few for the change, so Shop is still waiting. The next screen has to
        // end that wait and keep the old section.
        Frames(5);
        At(next.Next).Show();
        EXPECT_FALSE(At("Shop").InTransition());
        Frames(60);
        EXPECT_EQ(GUIRoot::CurrentSceneManager->Host().Name(), next.Section);
        EXPECT_FALSE(At<UIFader>("Black").IsVisible());
        EXPECT_FALSE(At("Shop").IsVisible());
        At("Shop").Show();  // it still can be shown
        Frames(60);
        EXPECT_TRUE(At("Shop").IsVisible());
    }
}

TEST_F(ScreenTest, AScreenThatFailsDoesNotStopOthers) {
    LoadTown();
    Frames(110);
    TaleScreen::Broken = "News";
    // The count has to match the calls that News gets on this way; another call noted by Tell()
    // would need a higher one.
    ExpectedLog::AllowExceptions(3);  // when News is shown, is hidden and leaves its section
    At("Home").Show();
    EXPECT_FALSE(At("Home").InTransition());
    At("Shop").Show();
    Frames(40);
    TaleScreen::Broken.clear();
    EXPECT_EQ(Visible(), (Names{"Main", "Shop"}));
    EXPECT_FALSE(At<UIFader>("Black").IsVisible());
}

TEST_F(ScreenTest, AScreenInheritsTheMusicOfItsParent) {
    LoadTown();
    const auto song = engine::Sound::Of(std::vector<int16_t>(100), 1, 44100);
    At("Home").Music = song;
    // News has no music of its own, so it must return the very sound set on Home. Neither Shop nor
    // Main has any, so Shop returns nothing.
    EXPECT_EQ(At("News").GetMusic()->AudioClip, song);
    EXPECT_FALSE(At("Shop").GetMusic()) << "what plays goes on";
}

TEST_F(ScreenTest, AHostedWidgetHearsThatItsScreenHides) {
    LoadTown();
    engine::Object& canvas = At("Main").Host();
    auto& options = engine::Object::Create("Options", &canvas, true).Add<Options>();
    options.DoAwake();
    EXPECT_FALSE(options.Host().IsActive());
    At("Map").Show();
    options.ShowInScreen(At("Map"));
    EXPECT_EQ(options.Host().Parent()->Name(), "MapContent");
    TakeTold();
    At("News").Show();
    // The widget hears of the hiding before the screen that hosts it, so it can still save while
    // that screen is up.
    EXPECT_EQ(TakeTold(), (Names{"options saved", "Map hidden", "News shown"}));
    // Hiding the widget also hides a ModalCustom box around it; other boxes stay.
    auto& guestBox = engine::Object::Create("GuestBox", &canvas, true).Add<ModalCustom>();
    auto& otherBox = engine::Object::Create("OtherBox", &canvas, true).Add<HostBox>();
    // The casts give both boxes one pointer type, which the list needs.
    for (GUIElement* box : {static_cast<GUIElement*>(&guestBox), static_cast<GUIElement*>(&otherBox)}) {
        options.ShowInElement(box->Host());
        options.Hide();
        // For the ModalCustom the box is switched off and the widget in it stays active; for the
        // other box it is the reverse.
        EXPECT_EQ(box->Host().IsActive(), box == &otherBox);
        EXPECT_EQ(options.Host().IsActive(), box == &guestBox);
    }
}

}  // namespace
