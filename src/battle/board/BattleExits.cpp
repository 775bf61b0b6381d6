/*
 * Passes a battle on to its next stage through posted callbacks and the next frame.
 */
#include "battle/board/BattleExits.h"

#include "battle/board/BattleBoard.h"
#include "battle/board/NextFrame.h"
#include "engine/core/Completions.h"
#include "state/hub/GameManager.h"

void BattleExits::LevelLoaded() {
    engine::Completions::Post([] { BattleBoard::Instance().ShowAndStart(); });
}

void BattleExits::ReloadBattle(int32_t gameID) {
    engine::Completions::Post([gameID] {
        // The manager is looked up when the callback runs; if there is none, the reload is
        // dropped.
        if (Quillvane::GameManager::Instance) Quillvane::GameManager::Instance->Battles.LoadGame(gameID);
    });
}

void BattleExits::ShowSummary(const engine::Json&, Callback completed) {
    AnswerInNextFrame(std::move(completed));
}
