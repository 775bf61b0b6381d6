#include "battle/actions/stage/ActionNarrateObstacleRemove.h"

#include "battle/actions/reading/ActionTable.h"
#include "battle/figures/effects/GameObstacleDestroyer.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/level/GameObstacle.h"
#include "battle/scene/level/ReadTile.h"

BATTLE_ACTION("nobstr", ActionNarrateObstacleRemove);

void ActionNarrateObstacleRemove::DoReadJSON(const engine::Json& element) {
    _pos = ReadTile(element["pos"].View());
}

void ActionNarrateObstacleRemove::OnPerform(bool) {
    const GameObstacle* obstacle = _pos ? LevelManager::Instance->GetObstacle(*_pos) : nullptr;
    auto* destroyer = obstacle ? obstacle->Host().GetBelow<GameObstacleDestroyer>() : nullptr;
    if (!destroyer) return ActionCompleted();
    destroyer->PlayDestruction(Completion());
}

// The obstacle goes even if its destruction was skipped or cut short.
void ActionNarrateObstacleRemove::OnEnded() {
    if (_pos) LevelManager::Instance->RemoveObstacle(*_pos);
}
