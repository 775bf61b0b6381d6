/*
 * Ends a battle without rewards: shows the outcome, dims the board, shows the tips if there are
 * any, and completes. Nothing here calls ShowSummary, so the summary is left to the base's
 * OnEnded. Leaving an area for the reason "expire" first shows a banner for 4 seconds.
 */
#include "battle/actions/end/ActionEndGame.h"

#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattleBoxes.h"
#include "battle/scene/LevelManager.h"
#include "foundation/look/GameConfig.h"

BATTLE_ACTION("eg", ActionEndGame);

void ActionEndGame::DoReadJSON(const engine::Json& element) {
    _reason = element["reason"].TextOr("");
    BattleEnding::DoReadJSON(element);
}

engine::Routine ActionEndGame::SummarySequence() {
    ShowOutcome();
    DimBoard();
    // A battle with combat waits 3 seconds in all before the tips, one without it 1 second.
    if (!_noCombat) co_await engine::Seconds(2);
    LevelManager::Instance->SetAnimationEnabled(false);
    co_await engine::Seconds(1);
    if (_tips.empty())
        ActionCompleted();
    else
        BattleBoxes::Instance().ShowTips(_tips, Completion());
}

void ActionEndGame::LeaveArea() {
    if (_reason == "expire")
        engine::StartRoutineFor(*this, DoExpireGame());
    else
        BattleEnding::LeaveArea();
}

engine::Routine ActionEndGame::DoExpireGame() {
    ShowBanner({"Time's up!", "The area timer has expired..."}, &GameConfig::LoseStinger);
    DimBoard();
    co_await engine::Seconds(4);
    BattleEnding::LeaveArea();
}
