#pragma once
#include "Twins.h"
#include "battle/actions/orders/BattleOrders.h"
#include "battle/actions/reading/ActionReader.h"
#include "battle/board/PostAction.h"
#include "battle/figures/animators/SimpleAnimator.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/level/GameObstacle.h"
#include "battle/scene/level/LevelTemplate.h"
#include "battle/scene/tiles/PathFinding.h"
#include "engine/app/Engine.h"
#include "engine/authored/Loader.h"
#include "engine/core/Clock.h"
#include "engine/core/Prototype.h"
#include "foundation/records/HashFunction.h"
#include "support/ExpectedLog.h"
#include "support/Hub.h"

#include <fmt/format.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <string>
#include <vector>

// A board without models. Stand() loads a battle at once: its obstacles, cards and heroes, but none of its
// map objects, such as fires.
struct BareBoard : LevelManager {
    bool HeroesMove = false;  // false: heroes arrive and strike at once

    void Stand(const engine::Json& reply) {
        const engine::Json game = reply["game"], user = reply["user"];
        Host().SetActive(true);
        Clear();
        BeginBattle(game);
        SizeX = SizeY = 11;
        LevelBounds = BoundingBox(game["b"]);
        TileManager->Init(LevelBounds, SizeX, SizeY, _gameUnitsMap, _obstacles);
        GameBoard = engine::Copy(engine::Template("Gameboards/Road"), &Host()).Get<LevelTemplate>();
        for (const auto& [key, value] : game["lmd"].Members())
            GameBoard->SetLevelModifierInitial(key, value.View());
        std::vector<engine::Ref<GameObstacle>> obstacles;
        for (const engine::Json& record : game["os"].Elements())
            if (GameObstacle* placed = PutObstacle(record, 0, XXHash(GameID())))
                obstacles.emplace_back(placed);
        PathFinding = std::make_unique<::PathFinding>(LevelBounds, SizeX, SizeY, obstacles, _gameUnitsMap);
        Table.ReadCardsInHand(user["cs"]);
        Table.ReadCardsInPlay(user.Has("cp") ? user["cp"] : game["cp"]);
        for (const engine::Json& record : game["hs"].Elements()) {
            engine::Object& figure = engine::Object::Create("Hero", HeroContainer());
            if (HeroesMove) figure.Add<SimpleAnimator>();
            GameHero& hero = figure.Add<GameHero>();
            hero.Init(GameID(), record);
            PutOnBoard(hero);
        }
        RefreshGameUnitMap();
        _isLevelLoaded = true;
        _readyForPlay = false;
        Queue.SetMissed(reply);
        ShowAndStart();
    }
    GameObstacle& Block(const Coordinate& tile) {
        auto& obstacle = engine::Object::Create("Obstacle", ObstacleContainer()).Add<GameObstacle>();
        obstacle.Positions = {tile};
        _obstacles.Set(tile, obstacle);
        return obstacle;
    }
};

// The turn of player 55 in battle 41, loaded as the server sends it. His heroes are Aldwen (number 1), Ysolde
// (2) and Ivo (3). His opponents are Mason (11) and Goblin (12) of player 900; Dozen (20) belongs to no
// player. A test plays actions, then checks the board.
class BattleActionsTest : public HubTest {
  protected:
    void SetUp() override {
        engine::StartEngine();
        HubTest::SetUp();
        Connect();
        engine::Object& board = engine::Object::Create("Board");
        board.Add<TileManager>();
        Board = &board.Add<BareBoard>();
        Load(Recorded("skirmish")["load"]);
        Shown();
    }
    void TearDown() override {
        HubTest::TearDown();
        engine::ResetEngine();
    }

    static engine::Json Recorded(const std::string& name) {
        std::ostringstream text;
        text << std::ifstream(SOURCE_DIR "/tests/battle/recorded/" + name + ".json").rdbuf();
        return engine::Json::Parse(text.str());
    }
    static std::vector<std::string> RecordedNames() {
        std::vector<std::string> names;
        for (const auto& file : std::filesystem::directory_iterator(SOURCE_DIR "/tests/battle/recorded"))
            if (file.path().stem() != "road") names.push_back(file.path().stem());
        std::sort(names.begin(), names.end());
        return names;
    }
    // Loads the battle at once, with figures that have no model.
    void Load(const engine::Json& reply) {
        Hub->Battles.Games.Clear();
        Hub->Battles.ReadGameJSON(reply["game"]);
        Board->Stand(reply);
    }

    // ---- playing actions ----
    static engine::Json List(const std::string& elements) {
        return engine::Json::Parse(R"({"actions":[)" + elements + "]}");
    }
    ActionKinds::Actions Read(const std::string& elements, ClientAction* own = nullptr) {
        return ActionReader::Instance().Read(Board->Game(), Board->Host(), List(elements), own);
    }
    void Begin(const std::string& elements, bool turnReplay = false) {
        Board->Queue.PerformActions(Read(elements), {}, turnReplay);
    }
    // Plays the actions to their end. Returns how many seconds of game time that took.
    double Play(const std::string& elements, bool turnReplay = false) {
        const double start = engine::Clock::Time();
        Begin(elements, turnReplay);
        Wait([&] { return !Board->PerformingActions(); });
        return engine::Clock::Time() - start;
    }
    void Skip(const std::string& elements) {
        // SkipActions is called during the pause after this first action, before any of the elements begins.
        Begin(R"({"t":"x"},)" + elements);
        Board->Queue.SkipActions();
        Wait([&] { return !Board->PerformingActions(); });
    }
    // Passes frames until the condition holds: `most` frames at most, a tenth of a second each.
    template <class Until>
    static void Wait(Until until, int most = 600) {
        int frames = 0;
        while (!until() && frames < most) ++frames, Frames();
        EXPECT_LT(frames, most) << "it does not end";
    }

    // Answers the requests of a battle that are neither orders nor choices.
    void AnswerRequests() {
        for (; _answered < Connector->Sent.size(); ++_answered) {
            const std::string asked = Connector->Sent[_answered]->QueryValues().Get("a");
            if (asked == "claim") Connector->Answer(_answered, R"({"claim":{"sg":40}})");
            if (asked == "clanSupport") Connector->Answer(_answered, R"({"clanSupport":{"noClan":1}})");
        }
    }
    // The first action of the last request, such as "t=nd blockid=7 oc=2".
    std::string LastAnswer() const {
        std::string answer;
        for (const auto& [key, value] : Connector->Sent.back()->QueryValues())
            if (key.starts_with("A0")) answer += (answer.empty() ? "" : " ") + key.substr(2) + "=" + value;
        return answer;
    }

    // ---- the result ----
    GameHero& Hero(int32_t id) const { return *engine::Ref<GameHero>(Board->GetHero(id)); }
    // What the screens were told to show since the last call, a line each.
    static std::string Shown() { return std::exchange(Twins::Lines, ""); }

    BareBoard* Board = nullptr;
    Twins::Panel Panel{};
    Twins::Texts Texts{};
    Twins::Story Story{};
    Twins::Boxes Boxes{};
    Twins::Exits Exits{};
    Twins::Banners Banners{};

  private:
    size_t _answered = 0;  // number of requests that AnswerRequests() has seen
};
using ActionTest = BattleActionsTest;  // the client has a class ActionTest, so no test fixture may have that
                                       // name
