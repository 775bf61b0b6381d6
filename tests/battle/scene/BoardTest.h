#pragma once
#include "battle/board/ActionKinds.h"
#include "battle/board/BattlePanel.h"
#include "battle/board/CardPlay.h"
#include "battle/board/PlayerOrders.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "state/cards/ServerCard.h"
#include "support/ExpectedLog.h"
#include "support/Hub.h"

#include <set>
#include <string>
#include <vector>

// What the actions and orders of a test have done, in order.
inline std::string Played;

// An action that only takes its time: {"t": "a", "s": 0.2}. Below 0 seconds it never ends by itself.
struct TestAction : ClientAction {
    std::string Code{};
    double Seconds = 0;

    void DoReadJSON(const engine::Json& node) override {
        Code = node["t"].TextOr("");
        Seconds = node["s"].Double();
        CanSkip = node["sk"].Int() == 1;
        CancelAction = node.Has("cancelCurrentAction");
    }
    void OnPerform(bool) override {
        Played += Code + " ";
        if (Seconds == 0) ActionCompleted();
        if (Seconds > 0) CallLater(Seconds, &TestAction::ActionCompleted);
    }
    void OnSkip(bool) override {
        Played += "-" + Code + " ";
        if (Code == "cam") LevelManager::Instance->SkippingLastCamOrder = LevelCameraOrder();
    }
    void OnContinue(bool) override {
        Played += Code + "! ";
        ActionCompleted();
    }
    float DelayAfter() const override { return 0.1F; }
};

// An order of the player: plays at once, and is over when the server has confirmed it.
struct TestOrder : TestAction {
    bool CanStartBeforeResponse() const override { return true; }
    bool HandlesLoadingCircle() const override { return true; }
    float DelayBeforeResponse() const override { return 0; }
    void OnPerform(bool) override {
        Played += Code + "? ";
        WaitForServerData([this] {
            Played += Code + " ";
            ActionCompleted();
        });
    }
    bool OnActionRejected() override {
        Played += "undone ";
        return true;
    }
};

struct TestCardPlay : CardPlay {
    std::shared_ptr<ServerCard> Card{};
    std::optional<RecordList<ServerCard>> Discard{};
    engine::Ref<GameHero> Target{};
    std::optional<Coordinate> Tile{};

    bool CanStartBeforeResponse() const override { return true; }
    void OnPerform(bool) override {
        WaitForServerData([this] { ActionCompleted(); });
    }
    std::shared_ptr<ServerCard> PlayedCard() const override { return Card; }
    bool PlayDiscardOk() const override {
        return Card->PlayDiscard == 0 ||
               (Discard && static_cast<int32_t>(Discard->size()) == Card->PlayDiscard);
    }
    bool PlayTargetHeroOk() const override {
        using Type = ServerCard::TargetType;
        return Card->Target == Type::Self || Card->Target == Type::Tile || Target;
    }
    bool PlayTargetTileOk() const override { return Card->Target != ServerCard::TargetType::Tile || Tile; }
    void SetReqDiscard(const std::optional<RecordList<ServerCard>>& cards) override { Discard = cards; }
    void SetReqTargetHero(GameHero* hero) override { Target = hero; }
    void SetReqTargetTile(const std::optional<Coordinate>& tile) override { Tile = tile; }
};

// The board, filled by the test in the place of a load.
struct TestBoard : LevelManager {
    using LevelManager::_currentActionNode;
    using LevelManager::_gameUnitsMap;
    using LevelManager::_hasStarted;
    using LevelManager::_objectContainer;
    using LevelManager::_obstacleContainer;
    using LevelManager::_obstacles;
    using LevelManager::_replayActionsNode;
    using LevelManager::PutOnBoard;

    void Fill(const std::shared_ptr<ServerGame>& game) {
        Clear();
        ++_load;
        _game = game;
        _gameID = game->GameID;
        Table.Clear();
        _replayTurnIndex = 0;
        _isLevelLoaded = _hasStarted = true;
        _needResync = false;
    }
    bool NeedsResync() const { return _needResync; }
    size_t Waiting() const { return _actionsQueue.size(); }
};

// Battle 41 of player 55, whose turn it is, against 900. The server is the test.
class BoardTest : public HubTest {
  protected:
    struct Kinds : ActionKinds {
        Actions Read(const std::shared_ptr<ServerGame>&, engine::Object& container, const engine::Json& node,
                     ClientAction* own) override {
            Actions actions;
            for (const engine::Json& element : node["actions"].Elements()) {
                ClientAction& action = own ? *own : ClientAction::CreateAction<TestAction>(&container);
                action.DoReadJSON(element);
                action.ValidFromServer = true;
                if (!std::exchange(own, nullptr)) actions.emplace_back(action);
            }
            return actions;
        }
        bool EndsTurnOrBattle(const ClientAction& action) const override {
            return dynamic_cast<const TestAction&>(action).Code == "et";
        }
        bool MayDecideBattle(const ClientAction& action) const override {
            return dynamic_cast<const TestAction&>(action).Code == "eg";
        }
    };
    struct Orders : PlayerOrders {
        static ClientAction* Make(const std::string& code, const std::string& parameter) {
            TestOrder& order = ClientAction::CreateAction<TestOrder>();
            order.Code = code;
            order.Parameters = {{"t", code}, {"p", parameter}};
            return &order;
        }
        ClientAction* Move(GameHero&, const PathNode& destination) override {
            return Make("mv", destination.Pos.ToString());
        }
        ClientAction* Attack(GameHero&, AttackType type, GameHero& target,
                             const std::optional<Coordinate>&) override {
            return Make("atk", static_cast<char>(type) + std::to_string(target.HeroID));
        }
        ClientAction* EndTurn(const RecordList<ServerCard>& discards) override {
            return Make("eti", std::to_string(discards.size()));
        }
        CardPlay* PlayCard(GameHero&, const std::shared_ptr<ServerCard>& card) override {
            TestCardPlay& play = ClientAction::CreateAction<TestCardPlay>();
            play.Card = card;
            play.Parameters = {{"t", "plc"}, {"p", std::to_string(card->CardID)}};
            return &play;
        }
    };
    struct Panel : BattlePanel {
        bool Fader = false, Skip = false;
        void ShowLoadingFader(bool show) override { Fader = show; }
        void ShowSkip(bool show) override { Skip = show; }
        void GoBack() override { Played += "back "; }
    };

    void SetUp() override {
        HubTest::SetUp();
        Connect();
        Played.clear();
        ActionKinds::Use(&TheKinds);
        PlayerOrders::Use(&TheOrders);
        BattlePanel::Use(&Screen);
        engine::Object& object = engine::Object::Create("Board");
        object.Add<TileManager>();
        Board = &object.Add<TestBoard>();
        Game->UpdateFromJSON(
            engine::Json::Parse(R"({"ID":41,"ty":"c","st":"Active","t":1,"au":55,"p":2,"mo":"Combat",)"
                                R"("us":["55|0|f|w|Ann|3|5|20|2|10|1|0|2|7","900|12|s|q|Foe"]})"));
        Board->Fill(Game);
    }
    void TearDown() override {
        HubTest::TearDown();
        ActionKinds::Forget(TheKinds);
        PlayerOrders::Forget(TheOrders);
        BattlePanel::Forget(Screen);
    }

    GameHero& AddHero(int32_t id, int32_t user, const Coordinate& pos, int32_t life = 10) {
        GameHero& hero = engine::Object::Create("Hero", Board->HeroContainer()).Add<GameHero>();
        hero.HeroID = id;
        hero.UserID = user;
        hero.SetPos(pos);
        hero.UpdateStat(Stat::Life, life);
        hero.UpdateStat(Stat::PowerCost, 0);
        Board->PutOnBoard(hero);
        Board->MoveGameUnit(hero);
        return hero;
    }
    static std::shared_ptr<ServerCard> MakeCard(int32_t id, int32_t target = -1) {
        const auto card = std::make_shared<ServerCard>();
        card->CardID = id;
        card->RealCardID = id * 10;
        card->InPlayTargetID = target;
        card->OwnerUserID = 55;
        return card;
    }

    static engine::Json List(const std::string& actions) {
        return engine::Json::Parse(R"({"actions":[)" + actions + "]}");
    }
    void Play(const std::string& actions, const LevelManager::Callback& done = {}) {
        Board->PerformActions(TheKinds.Read(Game, Board->Host(), List(actions), nullptr), done, false);
    }
    void Order(const std::string& code = "mv") { Board->SendClientActions(*Orders::Make(code, "1")); }
    size_t Requests() const { return Connector->Sent.size(); }
    // What has happened since the last question.
    static std::string Happened() { return std::exchange(Played, ""); }

    Kinds TheKinds{};
    Orders TheOrders{};
    Panel Screen{};
    std::shared_ptr<ServerGame> Game = std::make_shared<ServerGame>();
    TestBoard* Board = nullptr;
};
