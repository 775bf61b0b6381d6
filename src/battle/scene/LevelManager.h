#pragma once
#include "battle/board/BattleBoard.h"
#include "battle/scene/ActionQueue.h"
#include "battle/scene/BattleCards.h"
#include "battle/scene/BattleLink.h"
#include "battle/scene/BattleLog.h"
#include "battle/scene/WoundedTalk.h"
#include "battle/scene/camera/BoardView.h"
#include "battle/scene/choice/BoardChoice.h"
#include "battle/scene/level/BoardMaps.h"
#include "battle/scene/tiles/TileManager.h"
#include "engine/core/Component.h"
#include "engine/data/Json.h"
#include "foundation/scene/BattleAbove.h"
#include "foundation/tiles/BoundingBox.h"
#include "state/battles/ServerGame.h"
#include "state/upward/RunningBattle.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

class GameHero;
class GameObstacle;
class LevelCamera;
class LevelTemplate;
class PathFinding;
class VanePackage;
class XXHash;

// The board of the running battle: who and what stands on it, and parts with a job of their own. One object
// serves every battle: a load fills it, and leaving the battle destroys all objects below it.
class LevelManager : public engine::Component,
                     public BattleBoard,
                     public BattleAbove,
                     public RunningBattle,
                     public ActionQueue::Stage,
                     public BattleLink::Board {
  public:
    using Callback = BattleBoard::Callback;
    using CardPointer = BattleBoard::CardPointer;
    using Cards = RecordList<ServerCard>;
    using Heroes = std::vector<GameHero*>;
    static engine::Ref<LevelManager> Instance;

    LevelManager();
    ~LevelManager() override;

    engine::Ref<LevelCamera> CameraTarget{};  // set in the scene
    BoardView View{*this};
    BoardChoice Choice{*this};  // what the player chooses, his taps, and the card that he plays
    BattleCards Table{*this};
    BattleLog Log{};
    ActionQueue Queue{*this};       // plays the actions of the battle
    BattleLink Link{*this, Queue};  // what the player sends, and what keeps the board as the server has it

    engine::Event<> OnLeaveGame{};
    // Raised when a batch of actions begins, and when a batch has played and no missed turn is left.
    engine::Event<> PerformingActionsStart{}, PerformingActionsEnd{};

    // ---- the battle (LevelManager.cpp) ----
    // Begins the battle. The screen that shows the board calls this when the board is loaded.
    void ShowAndStart() override;
    void RefreshGUI(GameState force = GameState::NA);  // NA: the battle's own state
    void Pause(bool pause);
    // Removes everything of the battle, then calls `next`; without it the screen goes back.
    void LeaveGame(Callback next);
    void LeaveToNextLevel(Callback next) { LeaveGame(std::move(next)); }
    void SetShowHUD(bool show);
    void SetAnimationEnabled(bool enabled);

    std::shared_ptr<ServerGame> Game() const override { return _game; }
    int32_t GameID() const override { return _gameID; }
    bool IsLevelLoaded() const override { return _isLevelLoaded; }
    // True once the battle has played all that was waiting when it was loaded.
    bool ReadyForPlay() const { return _readyForPlay; }
    bool Paused() const { return _paused; }
    int32_t Load() const override { return _load; }
    bool ShowsCurrency() const;  // true while the current action is about the player's money
    void ShowCurrencyFor(const ClientAction* action) override;

    // ---- the player's turn (LevelManagerTurn.cpp) ----
    void EndTurn();
    void NoteOrder() override;
    void NoteUndone() override;
    void BeginBatch() override { PerformingActionsStart.Raise(); }
    void EndBatch(const Callback& done) override;
    void ClientActionsPerformed() override;

    // ---- heroes and units (LevelManagerUnits.cpp) ----
    GameHero* GetHero(int32_t heroID) const override;
    Heroes GetHeroes() const;
    Heroes GetHeroes(const std::vector<int32_t>& heroIDs) const;  // -1 among the ids: all heroes
    Heroes PlayerHeroes() const;                                  // dead heroes too
    GameHero* AddGameHeroDuringPlay(const engine::Json& record);
    void DestroyGameHero(int32_t heroID, bool instant, Callback done);
    GameUnit* GetGameUnitAtPos(const Coordinate& pos) const;
    glm::vec3 GetCenterHeroPosition() const;  // the middle of the player's living heroes
    void MoveGameUnit(GameUnit& unit) override;
    void ComputePathfinding();  // finds where heroes can go and whom they can strike
    void ComputePathfinding(GameHero& hero);
    engine::Object* HeroContainer() const { return _heroContainer.Get(); }

    // ---- the load (LevelManagerLoad.cpp) ----
    void Init(const engine::Json& reply);  // begins a load, and stops one that still runs
    engine::Ref<::TileManager> TileManager{};
    engine::Ref<LevelTemplate> GameBoard{};
    std::unique_ptr<::PathFinding> PathFinding{};
    BoundingBox LevelBounds{};  // the tiles that can be played on
    int32_t SizeX = 0, SizeY = 0;
    std::string MusicName{};
    // Percent; below 1: the screen's own volume. A load that names no volume keeps the last one.
    int32_t MusicVolume = 0;

    // ---- obstacles and other things (LevelManagerObjects.cpp) ----
    GameObstacle* GetObstacle(const Coordinate& pos) const;
    bool RemoveObstacle(const Coordinate& pos);
    void RefreshObjects(const engine::Json& objects, bool instant);
    bool Burns(const Coordinate& tile) const;  // units that end their turn there are hurt
    engine::Object* ObstacleContainer() const { return _obstacleContainer.Get(); }

    // ---- what figures, records and the server ask (LevelManagerAsked.cpp) ----
    glm::vec3 TilePosition(const Coordinate& tile) const override;
    engine::Object* SoundPlace() const override;
    engine::Object* MakeFigure(const std::string& model) const override;
    Coordinate LineEnd(const Coordinate& from, int32_t direction) const override;
    engine::Object* LevelObject(std::string_view name) const override;
    engine::Object* EffectPlace() const override;
    void MakeVisible(glm::vec3 point, Callback done) override;
    void HideTiles() override;
    void LoadBattle(const engine::Json& reply) override { Init(reply); }
    void LeaveBattle() override { LeaveGame({}); }
    int32_t CurrentBattle() override { return _isLevelLoaded ? _gameID : 0; }
    bool BattleMayHurry() const override;
    std::optional<RunningBattle::SelectedHero> SelectedOwnHero() override;
    void SelectHero() override { Choice.SelectHero(); }
    const Cards& CardsInPlay() const override { return Table.CardsInPlay(); }
    CardPointer CardBeingPlayed() const override { return Choice.CardBeingPlayed(); }
    BattleLink::BoardState DescribeState() const override;
    bool PerformingActions() const override { return Queue.PerformingActions(); }
    void ActionCompleted(ClientAction& action) override { Queue.ActionCompleted(action); }
    void HoldQueue(GameUnit& unit, bool hold) override { Queue.HoldQueue(unit, hold); }
    void SendClientActions(ClientAction& action) override { Link.SendClientActions(action); }
    void ShowLoading() override { Link.ShowLoading(); }

    void OnCreated() override;
    void OnEnabled() override;
    void OnFrame() override;
    void OnDestroyed() override;

  protected:  // not private, since tests play without a load
    // LevelManager.cpp
    void Clear();  // also removes the battle's objects
    void ForgetBattle();
    engine::Object& MakeContainer(const char* name);
    void GameStateChangedHandler(GameState state);

    // LevelManagerTurn.cpp
    void BecomeReady();
    void ShowWhatWaited();
    void EndTurnDiscardSelected(const Cards& cards);

    // LevelManagerUnits.cpp
    GameHero* AddGameHero(const engine::Json& record);  // none for a damaged record
    void PutOnBoard(GameHero& hero);
    void RemoveFromBoard(GameHero& hero);
    void RefreshGameUnitMap();
    void ComputeTargets(GameHero& hero);

    // LevelManagerLoad.cpp
    engine::Routine DoInit(engine::Json reply);
    void BeginBattle(const engine::Json& game);
    void MeasureBoard(const LevelTemplate& model, const engine::Json& game);
    void SetCameraBounds();
    GameObstacle* PutObstacle(const engine::Json& record, int32_t index,
                              const XXHash& looks);  // none for a damaged record
    void PlaceCamera(const engine::Json& game);
    void EndLoad(const engine::Json& reply);
    void InitDone();

    // LevelManagerObjects.cpp
    void RefreshObject(const std::string& type, const std::string& name, const engine::Json& data,
                       bool instant);

    int32_t _load = 0;  // rises when a battle is loaded or left: answers to earlier requests are dropped
    engine::RoutineHandle _loading{};
    std::shared_ptr<ServerGame> _game{};
    int32_t _gameID = 0;
    engine::Json _levelOptions{};
    bool _isLevelLoaded = false, _hasStarted = false, _readyForPlay = false, _paused = false;

    engine::Ref<engine::Object> _obstacleContainer{}, _objectContainer{}, _heroContainer{},
        _effectContainer{};
    engine::OrderedMap<int32_t, engine::Ref<GameHero>> _heroes{};
    std::vector<engine::Ref<GameUnit>> _gameUnits{};
    UnitMap _gameUnitsMap{};
    ObstacleMap _obstacles{};

    WoundedTalk _woundedTalk{};
};
