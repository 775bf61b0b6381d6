#include "battle/board/ClientAction.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"

#include <algorithm>

// Plays the actions of the server, one after another.

void LevelManager::PerformActions(const ActionKinds::Actions&, Callback done, bool) {
    _callbackActionsPerformed = std::move(done);
}

void LevelManager::PerformNextAction() {}

engine::Routine LevelManager::PerformNextAction(engine::Ref<ClientAction>) { co_return; }

void LevelManager::ActionCompleted(ClientAction&) {}

void LevelManager::EndBatch() {}

void LevelManager::SkipActions() {}

void LevelManager::HoldQueue(GameUnit& unit, bool hold) {
    std::erase_if(_blockNextAction, [&](const auto& holder) { return !holder || holder == &unit; });
    if (hold) _blockNextAction.emplace_back(unit);
}

void LevelManager::ShowCurrentAction() {}

void LevelManager::ClientActionsPerformed() {}

// ---- turns that the player has not seen
// --------------------------------------------------------------------

engine::Routine LevelManager::PerformTurnActions(engine::Json, bool, Callback) { co_return; }

void LevelManager::NewTurnReplayDone() {}

engine::Routine LevelManager::AllTurnReplayDone() { co_return; }
