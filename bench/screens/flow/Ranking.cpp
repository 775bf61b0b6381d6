// What a long ranking costs while the player scrolls through it.
#include "engine/app/Engine.h"
#include "engine/authored/Loader.h"
#include "engine/core/Prototype.h"
#include "engine/core/World.h"
#include "engine/render/RenderTarget.h"
#include "engine/render/Stage.h"
#include "engine/render/Window.h"
#include "engine/ui/ScrollView.h"
#include "gui/lists/ScrollInfinite.h"
#include "net/connector/VaneConnector.h"
#include "net/session/VaneNetwork.h"
#include "screens/flow/event/RankingList.h"
#include "support/Measure.h"

namespace {

constexpr int Few = 50, Many = 100000, Steps = 60;
constexpr const char* Scene = R"(<scene><use template="config/All"/><widget name="Canvas"><Canvas/>
    <use template="gui/screens/GUIRoot"><at path="Boxes">
        <widget name="Few"><RankingList Awaited="Awaited"/><use template="gui/lists/AwaitedList"/><use template="ScrollRows"><at path="View/Rows">
            <ScrollInfinite ListElementTemplate="template:screens/shared/RankingListItem" ElementSize="84"/></at></use></widget>
        <widget name="Many"><RankingList Awaited="Awaited"/><use template="gui/lists/AwaitedList"/><use template="ScrollRows"><at path="View/Rows">
            <ScrollInfinite ListElementTemplate="template:screens/shared/RankingListItem" ElementSize="84"/></at></use></widget>
    </at></use></widget></scene>)";

// Answers each request for places at once.
struct Places : VaneConnector {
    // The value "r" is the number of places to skip, and a reply has at most 25 rows. In the long
    // list 50 gives places 51 to 75; in the short one 40 gives 41 to 50, and 50 gives an empty
    // "data". The reply is processed before this method returns, so no waiting for a network
    // enters the times.
    void DoSend(const PackagePointer& package) override {
        const auto& asked = package->QueryValues();
        const int total = asked.Get("list") == "Many" ? Many : Few, from = std::stoi(asked.Get("r"));
        std::string rows;
        // The score stays between 101 and 1000, however long the list is: rank 899 has 101 and
        // rank 900 has 1000 again.
        for (int rank = from + 1; rank <= std::min(from + 25, total); ++rank)
            rows += fmt::format(R"({}{{"r":{},"s":{},"uid":{},"un":"Player {}","cid":7,"cn":"Crows"}})",
                                rows.empty() ? "" : ",", rank, 1000 - rank % 900, rank, rank);
        package->ResponseJSON =
            engine::Json::Parse(fmt::format(R"({{"ok":1,"rows":{},"data":[{}]}})", total, rows));
        ProcessReceivedPackage(package);
    }
};

// The object is inactive while its parts are added, so the network already has its connector when
// the object is switched on. This runs before the scene is built, because the lists send their
// requests through this connection.
void SignIn() {
    engine::Object& object = engine::Object::Create("Network");
    object.SetActive(false);
    auto& network = object.Add<VaneNetwork>();
    network.Connector = object.Add<Places>();
    object.SetActive(true);
    network.UserID = 55;
    network.SharedID = network.SharedKey = "00ff";
    network.SetupConnection();
}

class Ranking {
  public:
    // The name serves twice: it finds the widget, and it is the list ID, by which Places tells the
    // long list from the short one. The list is shown for some frames to load and settle, then
    // hidden, so that it costs nothing while the other one is timed.
    Ranking(const char* name, engine::RenderTarget& target)
        : _list(*engine::Object::FindActive(name)->Get<RankingList>()),
          _rows(*_list.Host().GetBelow<ScrollInfinite>(engine::Parts::All)),
          _target(target) {
        _list.RemoteListID = name;
        _list.ShowList();
        for (int i = 0; i < bench::Times(Steps); ++i) Frame();
        _list.Host().SetActive(false);
    }
    // Scrolls through the first places, the same way in both lists.
    void Scroll() {
        _list.Host().SetActive(true);
        // The distance that can be scrolled: the height of all rows less the part in view.
        const float length = _rows.Host().Rect()->Size().y - _rows.ScrollRect()->ViewSize().y;
        for (int i = 0; i < bench::Times(Steps); ++i) {
            // Position 1 is the top. Dividing by the length turns a fixed step of 24 units into a
            // share, so both lists move equally far although their lengths differ greatly. The
            // last of 60 steps stands at 59 * 24 = 1416 units, about 17 rows of 84.
            _rows.ScrollRect()->SetVertical(1 - static_cast<float>(i) * 24 / length);
            Frame();
        }
        _list.Host().SetActive(false);
    }

  private:
    void Frame() {
        engine::World::Instance().Frame(0.02);
        engine::Stage::Instance().DrawScreen(_target);
        _target.Read();
    }

    // Must be declared before _rows: members are initialized in this order, and _rows is looked up
    // through _list.
    RankingList& _list;
    ScrollInfinite& _rows;
    engine::RenderTarget& _target;
};

const bench::Measurement Long("ranking", [] {
    engine::StartEngine();
    engine::Window::Instance().Open({"bench", {1280, 720}, true});
    {
        SignIn();
        engine::Prototype::Enter(engine::Build(engine::ParseNode(Scene, "ranking")), nullptr, true);
        engine::RenderTarget target{1280, 720};
        engine::World::Instance().Frame(0.02);
        // Both lists have loaded and are hidden before the first timing. From then on Scroll()
        // shows one, moves it and hides it again, so the two never appear together in a timed run.
        Ranking few("Few", target), many("Many", target);
        bench::PrintRatio(
            "ranking: a frame with 100,000 places, in times of 50", [&] { many.Scroll(); },
            [&] { few.Scroll(); }, {.Rounds = 30, .Goal = 1.1});
    }
    engine::ResetEngine();
    engine::Window::Instance().Close();
});

}  // namespace
