// Random taps, drags, keys and texts must leave every screen usable.
#include "engine/core/Scene.h"
#include "engine/ui/Control.h"
#include "engine/ui/Graphic.h"
#include "gui/GuiTest.h"
#include "net/session/VaneNetwork.h"
#include "screens/campaign/CampaignMapAreaBox.h"
#include "state/campaign/ServerCampaign.h"
#include "state/hub/GameManager.h"
#include "support/LocalServer.h"
#include "support/Until.h"

#include <random>

namespace {

using engine::InputEvent;

// The parameter of one test. SignedIn makes SetUp register a new player before the screen is
// shown; without it the storm begins in the scene as it stands after loading.
struct Place {
    const char* Scene;
    const char* Screen;  // where the storm begins; it goes wherever its taps lead
    bool SignedIn = false;
};
// googletest finds this by the argument's namespace and prints a failing storm as, say,
// "maingame/PanelWar".
void PrintTo(const Place& place, std::ostream* out) { *out << place.Scene << "/" << place.Screen; }

// A storm for each of these screens. The battle's screens are not among them.
const Place Places[] = {
    {"gallery", "Buttons"},
    {"gallery", "Widgets"},
    {"gallery", "Tags"},
    {"gallery", "Boxes"},
    {"gallery", "Lists"},
    {"gallery", "Sounds"},
    {"gallery", "Space"},
    {"gallery", "Figures"},
    {"gallery", "Hand"},
    {"gallery", "Effects"},
    {"maingame", "PanelLoginService"},
    {"maingame", "PanelUnregistered"},
    {"maingame", "PanelNew"},
    {"maingame", "PanelReady", true},
    {"maingame", "PanelStory", true},
    {"maingame", "PanelRewards", true},
    {"maingame", "PanelMainOptions", true},
    {"maingame", "PanelCampaignMap", true},
    {"maingame", "CampaignMapAreaBox", true},
    {"maingame", "PanelDeckManager", true},
    {"maingame", "PanelCrafting", true},
    {"maingame", "PanelStoreParent", true},
    {"maingame", "PanelInventory", true},
    {"maingame", "PanelQuests", true},
    {"maingame", "PanelWar", true},
    {"maingame", "PanelClan", true},
};
// Shared among the places, so the run takes about as long however many there are: 20000 / 26 gives
// 769 frames for each.
constexpr int AllFrames = 20000;
constexpr int FirstArea = 6;

// Up to three taps, drags, keys or texts a frame. The client handles one press or release a frame, so no new
// touches come while some are still waiting.
class Player {
  public:
    // The same seed gives the same row of random numbers, but where the touches land also depends
    // on the widgets that exist at that moment.
    explicit Player(unsigned seed) : _chance(seed) {}

    // Touches are allowed only if nothing was waiting at the start of the frame. A tap feeds a
    // press and a release, so _unheard becomes 2; the next two frames count it down without
    // touching, and the third may touch again. Keys and texts go on meanwhile.
    void Act() {
        const bool touches = _unheard == 0;
        if (!touches) --_unheard;
        for (int count = Below(4); count > 0; --count) {
            if (Below(3) == 0)
                Type();
            else if (touches)
                Touch();
        }
    }
    // Ends whatever the storm still holds down, so that the check afterwards begins with no key
    // and no finger down. Keys that were not down get their KeyUp as well.
    void LetGo() {
        for (const engine::Key key : engine::EnumValues<engine::Key>())
            engine::Input::Feed({.What = InputEvent::Kind::KeyUp, .Key = key});
        if (std::exchange(_isDown, false)) Feed(InputEvent::Kind::Release, _at);
    }

  private:
    // Gives 0 to count - 1. The count must be above zero, which is why Target returns early when
    // it has found no widget.
    int Below(int count) { return static_cast<int>(_chance() % static_cast<unsigned>(count)); }
    // Keeps the position, so that a later release comes where the finger was last. Moves are not
    // counted as waiting, since only presses and releases are handled one a frame.
    void Feed(InputEvent::Kind what, glm::vec2 at) {
        _at = at;
        if (what != InputEvent::Kind::Move) ++_unheard;
        engine::Input::Feed({.What = what, .Position = at});
    }
    void Type() {
        static constexpr const char* Texts[] = {"a",    "ann@quillvane.example", " ",
                                                "<b>Ö", "\xF0\x9F\xA6\x89",      "owl in the attic"};
        const auto keys = engine::EnumValues<engine::Key>();
        // The key is drawn before the kind of input, so a drawn G also drops a turn that would
        // have sent a text.
        const engine::Key key = *(std::begin(keys) + Below(static_cast<int>(std::size(keys))));
        if (key == engine::Key::G) return;  // with Control it hides the whole screen
        // KeyDown and KeyUp are drawn independently: a key can stay down for many frames, or go up
        // without having gone down.
        switch (Below(3)) {
            case 0:
                engine::Input::Feed({.What = InputEvent::Kind::Text, .Text = Texts[Below(std::size(Texts))]});
                break;
            case 1:
                engine::Input::Feed({.What = InputEvent::Kind::KeyDown, .Key = key});
                break;
            default:
                engine::Input::Feed({.What = InputEvent::Kind::KeyUp, .Key = key});
        }
    }
    // With the finger up, three of four touches are taps, pressed and released at one point; the
    // fourth leaves the finger down. From then on each touch moves it, or with a chance of one in
    // four lifts it, which makes three moves a drag on average.
    void Touch() {
        if (_isDown) {
            if (Below(4) == 0) {
                _isDown = false;
                Feed(InputEvent::Kind::Release, _at);
            } else {
                Feed(InputEvent::Kind::Move, Target());
            }
            return;
        }
        Feed(InputEvent::Kind::Press, Target());
        if (Below(4) == 0)
            _isDown = true;
        else
            Feed(InputEvent::Kind::Release, _at);
    }
    // A random point of a widget that takes touches; another widget may cover it.
    glm::vec2 Target() {
        // Gathered anew for each touch, because the one before may have opened, closed or
        // destroyed widgets.
        std::vector<engine::Graphic*> touchable;
        for (const engine::Object* root : engine::Object::Roots())
            for (engine::Graphic* graphic : root->GetAllBelow<engine::Graphic>())
                if (graphic->TakesTouches && graphic->Host().Rect()) touchable.push_back(graphic);
        if (touchable.empty()) return {Below(1280), Below(720)};
        const engine::RectTransform& rect =
            *touchable[static_cast<size_t>(Below(static_cast<int>(touchable.size())))]->Host().Rect();
        // Each part runs from 0 to 1 with both ends included, so edges and corners are touched
        // too. With a Min of (-50, -20), a size of (100, 40) and parts of 0.5 and 1, the local
        // point is (0, 20).
        const glm::vec2 part{Below(101) / 100.F, Below(101) / 100.F};
        return glm::vec2(rect.ToWorld({rect.Local().Min + rect.Size() * part, 0}));
    }

    std::mt19937 _chance;
    // Presses and releases fed to the client that it has not had a frame for yet.
    int _unheard = 0;
    bool _isDown = false;
    glm::vec2 _at{0, 0};
};

class Storm : public UiTest, public testing::WithParamInterface<Place> {
  protected:
    // Runs once for the whole suite: all storms share this server and the players registered on
    // it.
    static void SetUpTestSuite() { server = std::make_unique<LocalServer>(); }
    static void TearDownTestSuite() { server.reset(); }

    void SetUp() override {
        UiTest::SetUp();
        // HearsATap and the fallback in Target count on this size.
        engine::Screen::Set({1280, 720}, 160);
        VaneNetwork::UsedBehaviour = LoginBehaviourType::autoLogin;
        VaneConnector::OverrideAddress = server->Url();
        engine::Scenes::Load(GetParam().Scene);
        Frames(150);
        if (GetParam().SignedIn) {
            // Static, so that each signed-in storm registers a name and an address that the shared
            // server does not know yet: Ann1, Ann2 and so on.
            static int players = 0;
            const std::string name = "Ann" + std::to_string(++players);
            VaneNetwork::Instance->StartRegisterNew(name + "@quillvane.example", name, "owl", nullptr,
                                                    nullptr);
            // The area below is read from the player's campaign, so it has to wait for this. A
            // failure here also keeps the test's body from running.
            ASSERT_TRUE(Until([] { return Quillvane::GameManager::Instance->ReadyToPlay(); }));
            CampaignMapAreaBox::Instance->Area = Quillvane::GameManager::Campaign()->GetArea(FirstArea);
        }
        Find(GetParam().Screen).Show();
        Frames(50);
    }
    void TearDown() override {
        UiTest::TearDown();
        // The address is static and would otherwise lead later tests to this suite's server.
        VaneConnector::OverrideAddress.clear();
    }
    static GUIScreen& Find(const std::string& name) {
        for (GUIScreen* screen : GUIRoot::Instance->Host().GetAllBelow<GUIScreen>(engine::Parts::All))
            if (screen->Host().Name() == name) return *screen;
        engine::Fail("there is no screen " + name);
    }
    // Whether a press on any control makes it look pressed. If no control does, whether a tap in the middle
    // reaches the current screen.
    static bool HearsATap() {
        const engine::Object& canvas = GUIRoot::Instance->Host();
        for (engine::Control* control : canvas.GetAllBelow<engine::Control>()) {
            const engine::RectTransform* rect = control->Host().Rect();
            if (!rect || !control->IsInteractable()) continue;
            const glm::vec2 middle(rect->ToWorld({rect->Local().Center(), 0}));
            const engine::Object* hit = engine::Pointer::Hit(middle);
            // Something else covers the control here, so a press would say nothing about it.
            if (!hit || !hit->IsBelow(control->Host())) continue;
            Press(middle);
            // Has to be read while the finger is down. The click is dropped before the release,
            // because the probe wants only the look and not the control's action.
            const bool heard = control->CurrentLook() == engine::Look::Pressed;
            engine::Pointer::DropClick();
            Release(middle);
            if (heard) return true;
        }
        const engine::Object* hit = engine::Pointer::Hit({640, 360});
        return hit && hit->Name() == "PressCatcher";
    }
    static std::unique_ptr<LocalServer> server;
};
std::unique_ptr<LocalServer> Storm::server;

TEST_P(Storm, AScreenStillTakesTapsAfterwards) {
    // --gtest_random_seed=N gives another storm.
    Player player(static_cast<unsigned>(GTEST_FLAG_GET(random_seed)));
    // Runs one frame after each act, so that the widgets can react before the next targets are
    // chosen.
    for (int i = 0; i < AllFrames / static_cast<int>(std::size(Places)); ++i) {
        player.Act();
        Frame();
    }
    player.LetGo();
    Frames(100);
    // Asked repeatedly, as the screen may still be changing. The message names the screen where
    // the storm ended, which need not be the one it began on.
    EXPECT_TRUE(Until(HearsATap)) << "on " << GUIScreen::CurrentActiveScreen()->Host().Path();
    for (const engine::LogLine& line : ExpectedLog::Lines()) {
        const bool isContent = line.Text.starts_with("There is no ");  // built content is not needed here
        // An earlier test may have left a request to its own server, which has ended.
        if (line.Text.find("http://") != std::string::npos &&
            line.Text.find(server->Url()) == std::string::npos)
            continue;
        EXPECT_TRUE(isContent || line.Kind != engine::LogKind::Error) << line.Text;
    }
}
// The tests are numbered in the order of Places, so a new row in the middle shifts the numbers
// after it.
INSTANTIATE_TEST_SUITE_P(Everywhere, Storm, testing::ValuesIn(Places));

}  // namespace
