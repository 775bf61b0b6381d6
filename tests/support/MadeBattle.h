/*
 * Stages a battle on the engine without a game server. The constructor starts the engine, builds a
 * session with a ScriptedConnector and then the scene, whose LevelManager becomes Board. Load
 * turns a Place into the JSON of a server's reply, hands it to Board and steps frames until the
 * level is there. Time passes only while a test calls Frames, directly or through Pass, Load or
 * Leave. The destructor resets the engine, so objects from Hero must not be used after it.
 */
#pragma once
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "content/AssetBundleManager.h"
#include "engine/app/Engine.h"
#include "engine/authored/Loader.h"
#include "engine/core/Completions.h"
#include "engine/core/Prototype.h"
#include "engine/core/World.h"
#include "support/ScriptedServer.h"

#include <fmt/format.h>

#include <filesystem>
#include <string>
#include <vector>

// Battles of player 55 with the models of the built content, in a scene that has nothing else.
class MadeBattle {
  public:
    struct Unit {
        const char* Figure;
        int32_t User;
        int X, Y;
    };
    struct Place {
        std::string Board = "road", Options = "light";
        std::vector<Unit> Units{{"fighter", 55, 3, 3}, {"archer", 55, 5, 2}, {"mage", 55, 7, 3},
                                {"goblin", 900, 4, 5}, {"ogre", 900, 6, 6},  {"wolf", 900, 8, 6}};
        std::vector<std::string> Obstacles{"2,5|tree|1,1|0|0|0", "7,5|rock|1,1|0|0|90",
                                           "9,3|barrels|1,1|0|0|0"};
        int ID = 41;
    };

    MadeBattle() {
        engine::StartEngine();
        VaneNetwork::UsedBehaviour = LoginBehaviourType::autoLogin;
        engine::Object& network = engine::Object::Create("Network");
        // The object stays inactive until the session has its connector, so activation does not
        // meet a half-built session.
        network.SetActive(false);
        auto& session = network.Add<VaneNetwork>();
        session.Connector = network.Add<ScriptedConnector>();
        network.SetActive(true);
        session.UserID = 55;
        engine::Prototype::Enter(engine::Build(engine::ParseNode(Scene, "battle")), nullptr, true);
        Board = LevelManager::Instance;
        Frames(2);
    }
    ~MadeBattle() { engine::ResetEngine(); }
    MadeBattle(const MadeBattle&) = delete;
    MadeBattle& operator=(const MadeBattle&) = delete;

    static engine::Json Reply(const Place& place) {
        std::string heroes, obstacles;
        for (size_t i = 0; i < place.Units.size(); ++i) {
            const Unit& unit = place.Units[i];
            // The default fighter begins as "1|fighter|0|1|55|100|f|3|0|fighter|fighter|3,3|1, so
            // the first field is the place in Units counted from 1. The quote opened here is
            // closed by the next append.
            heroes += fmt::format(R"({}"{}|{}|0|1|{}|{}|f|3|0|{}|{}|{},{}|{})", i == 0 ? "" : ",", i + 1,
                                  unit.Figure, unit.User, 100 + i, unit.Figure, unit.Figure, unit.X, unit.Y,
                                  unit.User == 55 ? 1 : 7);
            heroes += R"(|0|4|0|20|2|1|4|0|2|1|1|1|20|20|5|2|1|2|1|0|1|4|0|5|0|0|||Human||0|1||0")";
        }
        for (const std::string& obstacle : place.Obstacles)
            obstacles += (obstacles.empty() ? "\"" : ",\"") + obstacle + '"';
        // Doubled braces are literal ones for fmt. Obstacles and heroes already carry their quotes
        // and commas, so an empty list gives a valid [].
        return engine::Json::Parse(fmt::format(
            R"({{"game": {{"ID": {}, "ty": "c", "st": "Active", "t": 1, "au": 55, "p": 2, "mo": "Combat",
                "tn": "{}", "to": "{}", "b": [0, 0, 11, 9], "os": [{}], "hs": [{}],
                "us": ["55|0|f|w|Ann|3|5|20|2|10|1|0|1|7", "900|12|s|q|Foe"]}}, "user": {{}}}})",
            place.ID, place.Board, place.Options, obstacles, heroes));
    }
    // Loads the battle and starts it.
    void Load(const Place& place) {
        // Loading goes on from frame to frame, so the wait has to step them itself.
        Board->Init(Reply(place));
        while (!Board->IsLevelLoaded()) Frames(1);
        Frames(3);
    }
    // Leaves the battle in the middle of a frame, as a player's tap does.
    void Leave() {
        engine::Completions::Post([board = Board] { board->LeaveGame([] {}); });
        Frames(4);
    }
    static void Frames(int count, double seconds = 0.02) {
        for (int i = 0; i < count; ++i) engine::World::Instance().Frame(seconds);
    }
    // Fractions of a frame are cut off: 1 second is 50 frames, 0.05 seconds are 2, and less than
    // 0.02 is none.
    static void Pass(double seconds) { Frames(static_cast<int>(seconds / 0.02)); }
    // The battle must have a hero with this ID, since the result is dereferenced unchecked.
    GameHero& Hero(int32_t id) { return *Board->GetHero(id); }

    engine::Ref<LevelManager> Board{};

  private:
    // CameraTarget refers to the camera by its name, so both places must say BattleCamera.
    static constexpr const char* Scene = R"(<scene>
        <use template="content/AssetBundleManager"><AssetBundleManager Folder="build/content/packed"/></use>
        <use template="config/Battle"/><object name="Options"><GameOptions/></object>
        <use template="battle/scene/camera/LevelCamera" name="BattleCamera"/>
        <use template="battle/scene/LevelManager" at="2000 0 0"><LevelManager CameraTarget="BattleCamera"/></use>
    </scene>)";
};
