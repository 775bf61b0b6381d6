#include "battle/board/BattleExits.h"
#include "battle/board/BattlePanel.h"
#include "battle/board/ClientAction.h"
#include "battle/board/PlayerOrders.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "state/battles/ServerGameUser.h"
#include "state/cards/ServerCard.h"
#include "state/hub/GameManager.h"
#include "state/player/GameUserData.h"
#include "state/quests/ServerQuests.h"
#include "state/upward/GameView.h"

#include <algorithm>

// The player's turn: when the board waits for his orders, and how he ends it.

void LevelManager::BecomeReady() {
    Log.EndReplay();
    _readyForPlay = true;
    _woundedTalk.Begin();
    BattlePanel::Instance().RefreshEndTurnButton(true);
    GameView::Instance().ShowNextHelp({});
    BattlePanel::Instance().SelectNearestHero();
    View.ShowReach(BoardView::Reason::OrdersAwaited);
}

void LevelManager::NoteOrder() {
    _woundedTalk.Stop();
    View.NoteDeed();
    if (ServerQuests* quests = Quillvane::GameManager::Quests()) quests->HoldCompletetionPopups = true;
}

void LevelManager::NoteUndone() {
    _woundedTalk.BeginAfterOrders();
    if (ServerQuests* quests = Quillvane::GameManager::Quests()) quests->ShowCompletePopups();
}

void LevelManager::EndBatch(const Callback& done) {
    const int32_t load = _load;
    const bool hasMissedMore = Queue.IsReplaying();
    if (!hasMissedMore) Log.EndReplay();
    if (_game) Log.Store(*_game);
    if (GameUserData::Instance) GameUserData::Instance->Save();
    if (done) engine::Guard("the end of a batch", done);
    if (hasMissedMore) return;  // missed turns are left to play, so the player cannot give orders yet
    BattlePanel::Instance().RefreshEndTurnButton(true);
    if (_game && _game->Status == GameStatus::Active) ShowWhatWaited();
    Choice.SelectNoted();
    BattlePanel::Instance().SelectNearestHero();
    View.ShowReach(BoardView::Reason::OrdersAwaited);
    PerformingActionsEnd.Raise();
    if (_load != load) return;  // `done` or a listener has left the battle
    if (Link.NeedsResync()) return BattleExits::Instance().ReloadBattle(_gameID);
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

// ---- the end of the turn ----------------------------------------------------------------------------------

void LevelManager::EndTurn() {
    if (!_game || !_game->IsMyTurn() || !Choice.TurnFromCards()) return;
    const auto user = _game->CurrentUser();
    const int32_t surplus = user ? Table.HandSize() - user->HandMaxSize : 0;
    if (surplus > 0)
        BattlePanel::Instance().DisplayDiscardCards(
            Link.InThisBattle([this](const Cards& cards) { EndTurnDiscardSelected(cards); }), surplus,
            Table.PlayerHand());
    else
        EndTurnDiscardSelected({});
}

void LevelManager::EndTurnDiscardSelected(const Cards& cards) {
    ClientAction* order = PlayerOrders::Instance().EndTurn(cards);
    GameUnit::ClearSelection();
    if (order) SendClientActions(*order);
}
