#include "battle/actions/flow/ActionLeaveGame.h"

#include "battle/actions/reading/ActionTable.h"
#include "battle/scene/LevelManager.h"

BATTLE_ACTION("lg", ActionLeaveGame);

void ActionLeaveGame::OnPerform(bool) { LevelManager::Instance->LeaveGame({}); }
