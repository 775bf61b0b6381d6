#include "battle/board/ClientAction.h"
#include "battle/scene/LevelManager.h"
#include "net/package/VanePackage.h"

// What the player orders and chooses, and what the server says to it.

void LevelManager::SendClientActions(ClientAction& action) { engine::Destroy(action.Host()); }

void LevelManager::ReceiveClientActionsResponse(VanePackage&) {}

void LevelManager::ReceiveClientActionsResponseError(VanePackage&) {}

void LevelManager::QueueClientActions(ClientAction& choice, std::function<void(VanePackage&)>, int32_t) {
    engine::Destroy(choice.Host());
}

void LevelManager::ShowLoading() {}

void LevelManager::CountToLoading() {}

void LevelManager::EndTurn() {}

void LevelManager::EndTurnDiscardSelected(const Cards&) {}
