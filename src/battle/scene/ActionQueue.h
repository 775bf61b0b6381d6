#pragma once
#include "battle/board/ActionKinds.h"
#include "battle/scene/camera/LevelCameraOrder.h"
#include "engine/core/Ref.h"
#include "engine/core/Routine.h"
#include "engine/data/Json.h"

#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

class ClientAction;
class GameUnit;
class ServerGame;

// Plays what happens in a battle, one action after another: what the server tells, and the player's own
// orders. They come in batches: the player waits while one plays, and Stage::EndBatch is called once when the
// queue is empty. An action that fails does not stop the next one.
class ActionQueue : public engine::Referable {
  public:
    using Actions = ActionKinds::Actions;
    using Callback = std::function<void()>;

    // The board on which the actions play.
    class Stage {
      public:
        virtual ~Stage() = default;
        virtual std::shared_ptr<ServerGame> Game() const = 0;
        virtual void HideTiles() = 0;
        virtual void ShowCurrencyFor(const ClientAction* action) = 0;
        virtual void BeginBatch() = 0;
        virtual void EndBatch(const Callback& done) = 0;  // calls `done`, if the batch has one
    };
    explicit ActionQueue(Stage& stage) : _stage(stage) {}

    // Creates the object for the actions below the board. The queue stops if the board is destroyed.
    void SetUp(engine::Object& board);
    void Forget();  // called when a battle is loaded or left: drops all its actions, and calls no callback

    // ---- filling and emptying the queue ----
    // The actions of a reply. The answer to the player's own action is read into `own`.
    Actions ReadActions(const engine::Json& node, ClientAction* own = nullptr);
    // Adds the actions to the end of the queue. `done` replaces the callback of the last batch, and is called
    // when the queue is empty.
    void PerformActions(const Actions& actions, Callback done, bool turnReplay);
    void PerformOwn(ClientAction& order);     // plays the order before the server has confirmed it
    void AddActions(const Actions& actions);  // adds the actions to the batch that plays
    // Empties the queue; the current action is cancelled when the next batch comes.
    void DropWaiting();
    void DropAll();  // drops the current action too, and calls no callback

    // ---- the actions that play ----
    bool PerformingActions() const { return _performing; }
    ClientAction* Current() const { return _current.Get(); }  // the action that plays, or is about to
    ClientAction* Unconfirmed() const;           // the current action, if it is an order without an answer
    void ActionCompleted(ClientAction& action);  // ignored for any but the current action
    int32_t ActionsDone() const { return _actionsDone; }  // counts the actions of all battles
    // True if something that the player has not seen yet may end the battle.
    bool MayDecideBattle() const;
    void HoldQueue(GameUnit& unit, bool hold);

    // Skips up to the first action that the player must see.
    void SkipActions();
    // The last camera move that was skipped. It is made before the next action that is shown, unless that one
    // ends the turn or the battle.
    std::optional<LevelCameraOrder> SkippingLastCamOrder{};

    // ---- what the player has missed ----
    // Takes from a load the turns that were played while the player was away, and the actions that the battle
    // waits for now.
    void SetMissed(const engine::Json& load);
    bool IsReplaying() const;  // true while missed turns wait; false already while the last one plays
    bool HasCurrentActions() const { return !!_currentActions; }
    void ReplayTurns(Callback done);
    void PerformCurrentActions(Callback done);

  private:
    bool IsMyTurn() const;
    void PerformNextAction();
    void TakeNextAction();
    engine::Routine PerformInTurn(engine::Ref<ClientAction> action);
    void MakeUpForCameraMove(const ClientAction& next);
    void EndPerforming();
    void ReplayNextTurn();
    engine::Routine ReplayTurn(engine::Json turn, bool isFirst);

    Stage& _stage;
    engine::Ref<engine::Object> _board{}, _container{};

    std::deque<engine::Ref<ClientAction>> _queue{};
    engine::Ref<ClientAction> _current{};
    engine::RoutineHandle _next{};  // waits to perform the next action
    Callback _done{};
    bool _performing = false, _skipping = false, _taking = false;
    float _pause = 0;  // seconds before the next action
    int32_t _actionsDone = 0;
    std::vector<engine::Ref<GameUnit>> _holders{};

    engine::Json _missedTurns{}, _currentActions{};
    int32_t _nextTurn = 0;
    engine::RoutineHandle _replay{};
    Callback _replayed{};
};
