// The map of the campaign, without its land: what the markers of a long campaign cost.
#include "engine/app/Engine.h"
#include "engine/authored/Loader.h"
#include "engine/core/Prototype.h"
#include "engine/core/World.h"
#include "engine/render/RenderTarget.h"
#include "engine/render/Stage.h"
#include "engine/render/Window.h"
#include "gui/screens/SceneManager.h"
#include "net/session/VaneNetwork.h"
#include "screens/campaign/MapManager.h"
#include "state/campaign/ServerArea.h"
#include "state/campaign/ServerCampaign.h"
#include "state/hub/GameManager.h"
#include "state/player/GameUserData.h"
#include "support/Measure.h"

#include <algorithm>
#include <ctime>

namespace {

constexpr int InSight = 12, Rounds = 12, FramesOfARound = 20;
constexpr const char* Scene =
    R"(<scene><use template="config/All"/><use template="screens/campaign/MapManager" name="Map"/></scene>)";

// Processor time of this thread, which other programs disturb little.
double Seconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + 1e-9 * static_cast<double>(time.tv_nsec);
}

// Only this thread's work counts: time spent waiting, or in other threads, is not in the result.
double SecondsOfAFrame(engine::RenderTarget& target) {
    const double start = Seconds();
    engine::World::Instance().Frame(0.02);
    engine::Stage::Instance().DrawScreen(target);
    target.Read();
    return Seconds() - start;
}

// The first 12 areas form a path around the middle of the map. The others form a second path, out of the
// camera's sight.
RecordTable<ServerArea> Areas(int count) {
    RecordTable<ServerArea> areas;
    for (int id = 1; id <= count; ++id) {
        const auto area = std::make_shared<ServerArea>();
        area->AreaID = id;
        // Areas 1 and 13 get parent 0, so each begins a path of its own; area 14 follows 13.
        area->ParentAreaID = id == InSight + 1 ? 0 : id - 1;
        area->Name = "Area " + std::to_string(id);
        area->HasCompleted = true;
        // n counts from 0 within its path, which is laid out in rows of 4 or 25. Area 12 has n =
        // 11, so x = 3 and z = 2, which puts it at 6, 0, 4. Area 13 starts again with n = 0 and
        // lies at -24, 0, 40.
        const int n = id <= InSight ? id - 1 : id - InSight - 1, row = id <= InSight ? 4 : 25;
        const auto x = static_cast<float>(n % row), z = static_cast<float>(n / row);
        area->Position =
            id <= InSight ? glm::vec3(4 * x - 6, 0, 4 * z - 4) : glm::vec3(2 * x - 24, 0, 2 * z + 40);
        areas.Set(id, area);
    }
    return areas;
}

struct Campaign {
    explicit Campaign(int count) : Known(Areas(count)) {}
    RecordTable<ServerArea> Known{};
    double Opening = 1, Frame = 1;

    // Needs the scene to be entered first, since it reaches the map through MapManager::Instance.
    void Visit(engine::RenderTarget& target) {
        auto& section = *MapManager::Instance->Host().Get<Vane::SceneManager>();
        section.Hide();
        engine::World::Instance().Frame(0.02);
        // The areas are exchanged while the map is hidden and after a frame has passed, so the
        // timed Show is the first to meet them.
        Quillvane::GameManager::Campaign()->Areas = Known;
        const double start = Seconds();
        section.Show();
        const double shown = Seconds() - start;
        // Opening covers Show and the first frame after it, so work that Show leaves to that frame
        // is counted too.
        Opening = std::min(Opening, shown + SecondsOfAFrame(target));
        for (int i = 0; i < FramesOfARound; ++i) Frame = std::min(Frame, SecondsOfAFrame(target));
    }
};

const bench::Measurement Map("map", [] {
    engine::StartEngine();
    engine::Window::Instance().Open({"bench", {1280, 720}, true});
    {
        engine::Object& hub = engine::Object::Create("Hub");
        hub.SetActive(false);  // it asks the server for nothing
        auto& manager = hub.Add<Quillvane::GameManager>();
        auto& campaign = hub.Add<ServerCampaign>();
        // The campaign is set before the hub becomes current, because Visit reaches it through
        // GameManager::Campaign().
        manager.ServerCampaign = campaign;
        manager.MakeCurrent();
        // while a battle runs, the map has no land
        campaign.UpdateFromJSON(engine::Json::Parse(R"({"gameID":1})"), false);
        engine::Object::Create("Notes").Add<GameUserData>();
        engine::Prototype::Enter(engine::Build(engine::ParseNode(Scene, "map")), nullptr, true);

        engine::RenderTarget target{1280, 720};
        Campaign many(500), few(50);
        // The two are visited in turn in every round, and each visit puts its own areas into the
        // one campaign they share.
        for (int i = 0; i < bench::Times(Rounds); ++i)
            for (Campaign* one : {&many, &few}) one->Visit(target);
        bench::Print("map: a frame with 500 areas, in times of 50", many.Frame / few.Frame, 1.1);
        bench::Print("map: opened with 500 areas, in times of 50", many.Opening / few.Opening, 0);
    }
    // The block above has ended, so the render target is gone before the engine and the window are
    // taken down.
    engine::ResetEngine();
    engine::Window::Instance().Close();
});

}  // namespace
