// The time of a frame with a full board, compared with the empty board, and the time of loading a battle,
// compared with loading only its models.
#include "engine/render/Model.h"
#include "engine/render/RenderTarget.h"
#include "engine/render/Stage.h"
#include "engine/render/Window.h"
#include "engine/scene/ModelInstance.h"
#include "support/MadeBattle.h"
#include "support/Measure.h"

#include <algorithm>
#include <chrono>

namespace {

constexpr int Units = 30, Obstacles = 40, Rounds = 12;
constexpr const char* Figures[] = {"fighter", "archer", "mage", "priest", "rogue",
                                   "goblin",  "ogre",   "wolf", "wraith"};
constexpr const char* Things[] = {"tree", "rock", "barrels", "crates", "bush", "stump", "lamp", "grave"};

// Units take the even rows 0, 2 and 4, and obstacles the odd rows 1, 3, 5 and 7, so no two share a
// place: unit 13 stands at (3, 2) and obstacle 13 at (3, 3).
MadeBattle::Place FullBoard() {
    MadeBattle::Place place;
    place.Units.clear();
    place.Obstacles.clear();
    for (int i = 0; i < Units; ++i)
        place.Units.push_back({Figures[i % std::size(Figures)], i % 2 == 0 ? 55 : 900, i % 10, i / 10 * 2});
    for (int i = 0; i < Obstacles; ++i)
        place.Obstacles.push_back(fmt::format("{},{}|{}|1,1|0|0|0", i % 10, i < 30 ? i / 10 * 2 + 1 : 7,
                                              Things[i % std::size(Things)]));
    return place;
}

// Takes the call as a template argument, so no std::function adds to the measured time.
template <class Call>
double Seconds(const Call& call) {
    const auto start = std::chrono::steady_clock::now();
    call();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// The seconds that reading and placing the same models takes without a battle.
struct Bare {
    // Whole includes Board.
    double Whole = 0, Board = 0;
};
// Repeats the model work of a load: the board first, timed by itself, then one model for each unit
// and obstacle.
Bare PlaceModels(const MadeBattle::Place& place) {
    engine::Object& top = engine::Object::Create("Bare");
    const auto add = [&](const std::string& name) { engine::AddModel(engine::Model::Load(name), &top); };
    Bare cost;
    cost.Board = Seconds([&] { add("Gameboards/" + place.Board); });
    cost.Whole = cost.Board + Seconds([&] {
                     for (const MadeBattle::Unit& unit : place.Units)
                         add(std::string("Heroes/") + unit.Figure);
                     for (int i = 0; i < Obstacles; ++i)
                         add(std::string("Obstacles/") + Things[i % std::size(Things)]);
                 });
    engine::Destroy(top);
    // The destroyed objects get two frames to go away before unused models are forgotten, so that
    // the next round has to read the files again.
    MadeBattle::Frames(2);
    AssetBundleManager::ForgetUnused();
    return cost;
}

const bench::Measurement Drawing("battle: frame", [] {
    engine::Window::Instance().Open({"bench", {1280, 720}, true});
    {
        MadeBattle battle;
        engine::RenderTarget target{1280, 720};
        battle.Load(FullBoard());
        double full = 1, empty = 1;
        // The count is even, so both boards get the same number of turns. They alternate, so a
        // slow spell of the machine hits both.
        for (int i = 0; i < bench::Times(Rounds * 2) * 2; ++i) {
            const bool isFull = i % 2 == 0;
            battle.Board->HeroContainer()->SetActive(isFull);
            battle.Board->ObstacleContainer()->SetActive(isFull);
            // Two frames outside the timing take up the cost of switching the containers.
            MadeBattle::Frames(2);
            double& best = isFull ? full : empty;
            // The fastest frame counts, since other programs can only make a frame longer.
            best = std::min(best, Seconds([&] {
                                MadeBattle::Frames(1);
                                engine::Stage::Instance().DrawScreen(target);
                                target.Read();
                            }));
        }
        bench::Print("battle: a frame with 30 units and 40 obstacles, in times of the empty board",
                     full / empty, 3);
    }
    // The battle and the render target are destroyed with the block above, before their window
    // closes.
    engine::Window::Instance().Close();
});

const bench::Measurement Loading("battle: load", [] {
    MadeBattle battle;
    const MadeBattle::Place place = FullBoard();
    double load = 1e9, longest = 1e9;
    Bare bare{1e9, 1e9};
    for (int i = 0; i < bench::Times(Rounds); ++i) {
        double whole = 0, frame = 0;
        // Init counts towards the whole load but not towards the longest frame.
        whole = Seconds([&] { battle.Board->Init(MadeBattle::Reply(place)); });
        // Frames run until the level reports that it is loaded. The sum of their times is the
        // load, and the largest is the longest wait a player would see.
        while (!battle.Board->IsLevelLoaded()) {
            const double taken = Seconds([] { MadeBattle::Frames(1); });
            whole += taken;
            frame = std::max(frame, taken);
        }
        load = std::min(load, whole);
        // The smallest of the rounds' longest frames: rounds with 30 and 24 ms at worst give 24.
        longest = std::min(longest, frame);
        battle.Leave();
        // Placed in each round after the battle is left, so both sides are measured under like
        // conditions, and the models are forgotten before the next load.
        const Bare models = PlaceModels(place);
        // Each part keeps its own best, so the two may come from different rounds.
        bare = {std::min(bare.Whole, models.Whole), std::min(bare.Board, models.Board)};
    }
    bench::Print("battle: a load, in times of reading and placing its bare models", load / bare.Whole, 1.75);
    bench::Print("battle: its longest frame, in times of reading its board", longest / bare.Board, 1.3);
});

}  // namespace
