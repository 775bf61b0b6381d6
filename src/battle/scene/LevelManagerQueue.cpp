#include "battle/board/BattleExits.h"
#include "battle/board/BattlePanel.h"
#include "battle/board/BattleStory.h"
#include "battle/board/ClientAction.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "engine/core/Clock.h"
#include "foundation/look/GameConfig.h"
#include "foundation/text/Util.h"
#include "state/battles/ServerGameUser.h"
#include "state/cards/ServerCard.h"
#include "state/hub/GameManager.h"
#include "state/player/GameUserData.h"
#include "state/quests/ServerQuests.h"
#include "state/upward/GameView.h"

#include <algorithm>

// Plays the actions of the server, one after another. Its routines belong to the board's life: a summary or a
// pause may switch the board off while they wait.

ActionKinds::Actions LevelManager::ReadActions(const engine::Json& node, ClientAction* own) {
    return ActionKinds::Instance().Read(_game, *_actionsContainer, node, own);
}

void LevelManager::PerformActions(const ActionKinds::Actions& actions, Callback done, bool turnReplay) {
    const bool batchRuns = _performingActions;
    _blockNextAction.clear();
    _callbackActionsPerformed = std::move(done);
    for (const auto& action : actions) {
        if (!action) continue;
        action->TurnReplay = turnReplay;
        _actionsQueue.push_back(action);
    }
    if (_currentAction && _currentAction->CancelAction) {
        engine::LogInfo(fmt::format("CANCELLED CURRENT ACTION: {}", engine::Clock::Speed()));
        _nextAction.Stop();
        _currentAction->ActionCancelAndAbandon();
    }
    if (batchRuns) return;

    _performingActions = true;
    _skippingActions = false;
    HideTiles();
    BattlePanel::Instance().ModalEnable({}, 0);
    BattlePanel::Instance().RefreshEndTurnButton(false);
    _delayNextAction = 0;
    PerformingActionsStart.Raise();
    PerformNextAction();
}

// An action may be over within the call that begins it. So this is a loop and no chain of calls: a story has
// thousands of them.
void LevelManager::PerformNextAction() {
    if (_takingActions) return;
    _takingActions = true;
    while (_performingActions && !_currentAction)
        if (!engine::Guard("the next action", [&] { TakeNextAction(); })) _currentAction = nullptr;
    _takingActions = false;
}

void LevelManager::TakeNextAction() {
    if (_actionsQueue.empty()) return EndBatch();
    const engine::Ref<ClientAction> action = _actionsQueue.front();
    _actionsQueue.pop_front();
    _currentAction = action;
    if (!action) return;
    if (_skippingActions && action->CanSkip) return action->Skip(IsMyTurn());
    if (_skippingActions) MakeUpForCameraMove(*action);
    _skippingActions = false;
    if (!action->CanSkip) BattlePanel::Instance().ShowSkip(false);
    if (action->HideTiles()) HideTiles();
    _nextAction = engine::StartRoutineFor(*this, PerformNextAction(action));
}

void LevelManager::MakeUpForCameraMove(const ClientAction& next) {
    std::optional<LevelCameraOrder> order = std::exchange(SkippingLastCamOrder, std::nullopt);
    if (!order || ActionKinds::Instance().EndsTurnOrBattle(next)) return;
    engine::LogInfo("FINAL CAM MOVE: " + next.Host().Name());
    order->MoveCam({});
}

engine::Routine LevelManager::PerformNextAction(engine::Ref<ClientAction> action) {
    while (GameView::Instance().IsChatOpen() || BattlePanel::Instance().IsAway())
        co_await engine::NextFrame();
    ShowCurrencyFor(action.Get());
    if (_delayNextAction > 0) co_await engine::Seconds(_delayNextAction);
    while (std::any_of(_blockNextAction.begin(), _blockNextAction.end(),
                       [](const auto& unit) { return !!unit; }))
        co_await engine::NextFrame();
    BattlePanel::Instance().ShowSkip(action->CanSkip && _game && _game->State == GameState::Story);
    action->Perform(IsMyTurn());
}

void LevelManager::ActionCompleted(ClientAction& action) {
    if (!(_currentAction == &action)) return;
    ++_actionsDone;
    _delayNextAction = _skippingActions || BattleStory::Instance().IsBlack() ? 0 : action.DelayAfter();
    _currentAction = nullptr;
    PerformNextAction();
}

void LevelManager::SkipActions() {
    if (_skippingActions || !_currentAction || !_currentAction->CanSkip) return;
    _skippingActions = true;
    SkippingLastCamOrder.reset();
    BattlePanel::Instance().ShowSkip(false);
    _nextAction.Stop();  // the action may still wait for its turn
    _currentAction->Skip(IsMyTurn());
}

bool LevelManager::MayBeGivenUp() const {
    const auto decides = [](const engine::Ref<ClientAction>& action) {
        return action && ActionKinds::Instance().MayDecideBattle(*action);
    };
    return !_sendingActions && !_expireGame && !_currentActionNode && !decides(_currentAction) &&
           std::none_of(_actionsQueue.begin(), _actionsQueue.end(), decides);
}

void LevelManager::HoldQueue(GameUnit& unit, bool hold) {
    std::erase_if(_blockNextAction, [&](const auto& holder) { return !holder || holder == &unit; });
    if (hold) _blockNextAction.emplace_back(unit);
}

// ---- the end of a batch -----------------------------------------------------------------------------------

void LevelManager::EndPerforming() {
    _performingActions = false;
    BattlePanel& panel = BattlePanel::Instance();
    panel.ShowSkip(false);
    engine::Destroy(*_actionsContainer);  // with thousands of actions: one by one takes long
    _actionsContainer = MakeContainer("Actions Container");
    panel.ModalDisable();
    BattleStory::Instance().ClearBubbles(false);
}

void LevelManager::EndBatch() {
    const int32_t load = _load;
    EndPerforming();
    const bool isReplaying = _replayTurnIndex < static_cast<int32_t>(_replayActionsNode.Size());
    if (!isReplaying) Log.EndReplay();
    if (_game) Log.Store(*_game);
    if (GameUserData::Instance) GameUserData::Instance->Save();
    if (const Callback done = _callbackActionsPerformed) engine::Guard("the end of a batch", done);
    BattlePanel::Instance().RefreshEndTurnButton(true);
    if (_game && _game->Status == GameStatus::Active) ShowWhatWaited();
    Choice.SelectNoted();
    BattlePanel::Instance().SelectNearestHero();
    View.ShowReach(BoardView::Reason::OrdersAwaited);
    PerformingActionsEnd.Raise();
    if (_load != load) return;  // somebody has left the battle
    if (_needResync) return BattleExits::Instance().ReloadBattle(_gameID);
    _woundedTalk.BeginAfterOrders();
    _readyForPlay = true;
}

void LevelManager::ShowWhatWaited() {
    if (ServerQuests* quests = Quillvane::GameManager::Quests()) quests->ShowCompletePopups();
    const bool hasRevenge = std::ranges::any_of(
        Table.PlayerHand(), [](const CardPointer& card) { return card->SubType == CardSubType::Revenge; });
    GameUserData* user = GameUserData::Instance.Get();
    if (hasRevenge && user && !user->HasSeendTutorialBefore(HelpTrigger::HeroDead))
        GameView::Instance().RegisterHelpTrigger(HelpTrigger::HeroDead);
    GameView::Instance().ShowNextHelp({});
}

void LevelManager::ClientActionsPerformed() {
    ComputePathfinding();
    Table.RefreshHeroCards();
    SelectHero();
    BattlePanel::Instance().UpdateSelectInfo(false);
}

// ---- the start of a battle --------------------------------------------------------------------------------

void LevelManager::ShowCurrentAction() {
    if (!_currentActionNode) return BecomeReady();
    engine::LogInfo("SHOW CURRENT ACTION");
    const engine::Json node = std::exchange(_currentActionNode, {});
    View.ShowCompany();
    PerformActions(
        ReadActions(node), [this] { ClientActionsPerformed(); }, false);
}

void LevelManager::BecomeReady() {
    Log.EndReplay();
    _readyForPlay = true;
    _woundedTalk.Begin();
    BattlePanel::Instance().RefreshEndTurnButton(true);
    GameView::Instance().ShowNextHelp({});
    BattlePanel::Instance().SelectNearestHero();
    View.ShowReach(BoardView::Reason::OrdersAwaited);
}

// Turns that the player has not seen play first. What the battle waits for by now was the end of the last
// one.
void LevelManager::NewTurnReplayDone() {
    const bool initial = _replayTurnIndex == 0;
    const engine::Json turn = _replayActionsNode[_replayTurnIndex];
    if (_replayTurnIndex >= static_cast<int32_t>(_replayActionsNode.Size())) {
        _turnReplay = engine::StartRoutineFor(*this, AllTurnReplayDone());
        return;
    }
    ++_replayTurnIndex;
    _turnReplay =
        engine::StartRoutineFor(*this, PerformTurnActions(turn, initial, [this] { NewTurnReplayDone(); }));
}

engine::Routine LevelManager::PerformTurnActions(engine::Json turn, bool initial, Callback done) {
    _blockNextAction.clear();
    BattlePanel::Instance().ModalEnable({}, 0);
    BattlePanel::Instance().RefreshEndTurnButton(false);
    HideTiles();
    const ActionKinds::Actions actions = ReadActions(turn);
    if (initial && !actions.empty() && ActionKinds::Instance().IsBlackScreen(*actions.front()))
        BattleStory::Instance().ShowBlackInstant();

    const int32_t userID = turn["uID"].Int();
    float pause = 0.5F;
    if (userID > 0) {
        pause = GameConfig::Instance ? GameConfig::Instance->InGameMessageDuration : 0;
        const auto user = _game->Players.Get(userID);
        BattlePanel::Instance().ShowToast({.Title = fmt::format("Turn {}", turn["turn"].Int() + 1),
                                           .Text = Util::Foreign(user ? user->Name : "") + " is moving...",
                                           .Seconds = pause});
    }
    co_await engine::Seconds(pause);
    PerformActions(actions, done, true);
}

engine::Routine LevelManager::AllTurnReplayDone() {
    co_await engine::NextFrame();
    InitDone();
}
