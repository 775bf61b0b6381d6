/*
 * Plays batches of actions one at a time. PerformActions fills the queue and starts the loop in
 * PerformNextAction; TakeNextAction makes the front action current and either skips it or starts a
 * routine that waits and then performs it. ActionCompleted clears the current action and lets the
 * loop go on until the queue is empty. Missed turns play as one batch after another, the callback
 * of each starting the next. SetUp must come first, since actions are created in its container.
 */
#include "battle/scene/ActionQueue.h"

#include "battle/board/BattlePanel.h"
#include "battle/board/BattleStory.h"
#include "battle/board/ClientAction.h"
#include "battle/figures/units/GameUnit.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/data/JsonWriter.h"
#include "foundation/look/GameConfig.h"
#include "foundation/text/Util.h"
#include "state/battles/ServerGame.h"
#include "state/battles/ServerGameUser.h"
#include "state/upward/GameView.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

// The queue's routines run as long as the board exists, even while the summary has switched the board off.

void ActionQueue::SetUp(engine::Object& board) {
    _board = board;
    _container = engine::Object::Create("Actions Container", &board);
}

void ActionQueue::Forget() {
    _next.Stop();
    _replay.Stop();
    _performing = _skipping = false;
    _queue.clear();
    _current = nullptr;
    _holders.clear();
    _done = _replayed = nullptr;
    SkippingLastCamOrder.reset();
    SetMissed({});
}

bool ActionQueue::IsMyTurn() const {
    const auto game = _stage.Game();
    return game && game->IsMyTurn();
}

// ---- filling and emptying the queue -----------------------------------------------------------------------

ActionQueue::Actions ActionQueue::ReadActions(const engine::Json& node, ClientAction* own) {
    return ActionKinds::Instance().Read(_stage.Game(), *_container, node, own);
}

void ActionQueue::PerformActions(const Actions& actions, Callback done, bool turnReplay) {
    // Noted before _performing changes: a batch that already runs takes the new actions at its
    // end, without another BeginBatch.
    const bool batchRuns = _performing;
    _holders.clear();
    _done = std::move(done);
    for (const auto& action : actions) {
        if (!action) continue;
        action->TurnReplay = turnReplay;
        _queue.push_back(action);
    }
    if (_current && _current->CancelAction) {
        engine::LogInfo(fmt::format("CANCELLED CURRENT ACTION: {}", engine::Clock::Speed()));
        // The current action may still be waiting in PerformInTurn; once stopped, it cannot begin
        // after it has been abandoned.
        _next.Stop();
        _current->ActionCancelAndAbandon();
    }
    if (batchRuns) return;

    _performing = true;
    _skipping = false;
    _stage.HideTiles();
    BattlePanel::Instance().ModalEnable({}, 0);
    BattlePanel::Instance().RefreshEndTurnButton(false);
    _pause = 0;
    _stage.BeginBatch();
    PerformNextAction();
}

void ActionQueue::PerformOwn(ClientAction& order) {
    order.Host().SetParent(_container.Get());
    PerformActions({order}, {}, false);
}

void ActionQueue::AddActions(const Actions& actions) {
    for (const auto& action : actions) {
        if (!action) continue;
        action->TurnReplay = false;
        _queue.push_back(action);
    }
}

void ActionQueue::DropWaiting() {
    _queue.clear();
    _replay.Stop();
    SetMissed({});
    if (_current) _current->CancelAction = true;
}

void ActionQueue::DropAll() {
    _next.Stop();
    _queue.clear();
    _current = nullptr;
    EndPerforming();
}

// ---- playing the actions ----------------------------------------------------------------------------------

// A loop, since an action may end within the call that begins it: a story has thousands of them, too many for
// nested calls.
void ActionQueue::PerformNextAction() {
    // An action that ends inside Skip calls ActionCompleted and so comes back here. The inner call
    // returns at once, and the outer loop sees that nothing is current and takes the next action.
    // Ten such actions need ten turns of the loop, not ten nested calls.
    if (_taking) return;
    _taking = true;
    while (_performing && !_current)
        if (!engine::Guard("the next action", [&] { TakeNextAction(); })) _current = nullptr;
    _taking = false;
}

void ActionQueue::TakeNextAction() {
    if (_queue.empty()) {
        // The batch must be over before its callback runs, because the callback may start a new
        // one with PerformActions. That sets _performing again, and the loop that called this
        // method then plays the new batch.
        EndPerforming();
        // A copy, since a new batch started by the callback overwrites _done while the callback
        // still runs.
        const Callback done = _done;
        return _stage.EndBatch(done);
    }
    const engine::Ref<ClientAction> action = _queue.front();
    _queue.pop_front();
    // Set before the action is skipped or performed, as ActionCompleted ignores an action that is
    // not current.
    _current = action;
    if (!action) return;
    if (_skipping && action->CanSkip) return action->Skip(IsMyTurn());
    if (_skipping) MakeUpForCameraMove(*action);
    _skipping = false;
    if (!action->CanSkip) BattlePanel::Instance().ShowSkip(false);
    if (action->HideTiles()) _stage.HideTiles();
    _next = engine::StartRoutineFor(*_board, PerformInTurn(action));
}

// Takes the reference by value, since it must last through the waits. These follow one another: if
// the chat stays open for 5 seconds and the pause is 2, the action begins after about 7.
engine::Routine ActionQueue::PerformInTurn(engine::Ref<ClientAction> action) {
    while (GameView::Instance().IsChatOpen() || BattlePanel::Instance().IsAway())
        co_await engine::NextFrame();
    _stage.ShowCurrencyFor(action.Get());
    if (_pause > 0) co_await engine::Seconds(_pause);
    // A reference to a destroyed unit counts as empty, so such a unit no longer holds the queue.
    while (std::any_of(_holders.begin(), _holders.end(), [](const auto& unit) { return !!unit; }))
        co_await engine::NextFrame();
    const auto game = _stage.Game();
    BattlePanel::Instance().ShowSkip(action->CanSkip && game && game->State == GameState::Story);
    action->Perform(IsMyTurn());
}

void ActionQueue::EndPerforming() {
    _performing = false;
    BattlePanel& panel = BattlePanel::Instance();
    panel.ShowSkip(false);
    engine::Destroy(*_container);  // destroys all actions at once: one by one takes long for thousands
    SetUp(*_board);
    panel.ModalDisable();
    BattleStory::Instance().ClearBubbles(false);
}

ClientAction* ActionQueue::Unconfirmed() const {
    return _current && !_current->ValidFromServer ? _current.Get() : nullptr;
}

void ActionQueue::ActionCompleted(ClientAction& action) {
    if (!(_current == &action)) return;
    ++_actionsDone;
    _pause = _skipping || BattleStory::Instance().IsBlack() ? 0 : action.DelayAfter();
    _current = nullptr;
    PerformNextAction();
}

bool ActionQueue::MayDecideBattle() const {
    const auto decides = [](const engine::Ref<ClientAction>& action) {
        return action && ActionKinds::Instance().MayDecideBattle(*action);
    };
    // With 3 missed turns, _nextTurn is already 3 while the last one pauses, so IsReplaying is
    // false although its actions are not queued yet. The running routine covers that gap.
    return IsReplaying() || _replay.IsRunning() || _currentActions || decides(_current) ||
           std::any_of(_queue.begin(), _queue.end(), decides);
}

void ActionQueue::HoldQueue(GameUnit& unit, bool hold) {
    // A unit is in the list at most once, so a single release is enough however often it was held.
    std::erase_if(_holders, [&](const auto& holder) { return !holder || holder == &unit; });
    if (hold) _holders.emplace_back(unit);
}

// ---- skipping ---------------------------------------------------------------------------------------------

void ActionQueue::SkipActions() {
    if (_skipping || !_current || !_current->CanSkip) return;
    // Set before Skip, because the action may complete within that call; the pause is then 0 and
    // the following actions are skipped too.
    _skipping = true;
    SkippingLastCamOrder.reset();
    BattlePanel::Instance().ShowSkip(false);
    _next.Stop();  // the action may not have begun yet
    _current->Skip(IsMyTurn());
}

void ActionQueue::MakeUpForCameraMove(const ClientAction& next) {
    // Taken out even if the move is not made, so that it cannot come later before some other
    // action.
    std::optional<LevelCameraOrder> order = std::exchange(SkippingLastCamOrder, std::nullopt);
    if (!order || ActionKinds::Instance().EndsTurnOrBattle(next)) return;
    engine::LogInfo("FINAL CAM MOVE: " + next.Host().Name());
    order->MoveCam({});
}

// ---- what the player has missed ---------------------------------------------------------------------------

void ActionQueue::SetMissed(const engine::Json& load) {
    _missedTurns = load["actions"];
    _nextTurn = 0;
    _currentActions = {};
    // Wraps the list in an object under "actions", the node that PerformCurrentActions later gives
    // to ReadActions. An empty list leaves _currentActions empty.
    if (const engine::Json current = load["game"]["ca"]; current.Size() > 0)
        _currentActions = engine::Json::Parse(
            engine::JsonWriter().BeginObject().Member("actions", current).EndObject().Text());
}

bool ActionQueue::IsReplaying() const { return _nextTurn < static_cast<int32_t>(_missedTurns.Size()); }

void ActionQueue::PerformCurrentActions(Callback done) {
    engine::LogInfo("SHOW CURRENT ACTION");
    const engine::Json node = std::exchange(_currentActions, {});
    PerformActions(ReadActions(node), std::move(done), false);
}

void ActionQueue::ReplayTurns(Callback done) {
    _replayed = std::move(done);
    ReplayNextTurn();
}

void ActionQueue::ReplayNextTurn() {
    if (!IsReplaying()) {
        _currentActions = {};  // the last turn has played these actions already
        if (_replayed) _replayed();
        return;
    }
    const bool isFirst = _nextTurn == 0;
    _replay = engine::StartRoutineFor(*_board, ReplayTurn(_missedTurns[_nextTurn++], isFirst));
}

engine::Routine ActionQueue::ReplayTurn(engine::Json turn, bool isFirst) {
    _holders.clear();
    BattlePanel::Instance().ModalEnable({}, 0);
    BattlePanel::Instance().RefreshEndTurnButton(false);
    _stage.HideTiles();
    // Read before the pause, so that a black screen at the start of the first turn covers the
    // board during it.
    const Actions actions = ReadActions(turn);
    if (isFirst && !actions.empty() && ActionKinds::Instance().IsBlackScreen(*actions.front()))
        BattleStory::Instance().ShowBlackInstant();

    // Without a user the turn waits half a second and shows no message. Turns count from 0 in the
    // data: turn 4 is announced as "Turn 5".
    const int32_t userID = turn["uID"].Int();
    float pause = 0.5F;
    if (userID > 0) {
        pause = GameConfig::Instance ? GameConfig::Instance->InGameMessageDuration : 0;
        const auto user = _stage.Game()->Players.Get(userID);
        BattlePanel::Instance().ShowToast({.Title = fmt::format("Turn {}", turn["turn"].Int() + 1),
                                           .Text = Util::Foreign(user ? user->Name : "") + " is moving...",
                                           .Seconds = pause});
    }
    co_await engine::Seconds(pause);
    PerformActions(
        actions, [this] { ReplayNextTurn(); }, true);
}
