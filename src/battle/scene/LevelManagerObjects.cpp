#include "battle/scene/LevelManager.h"
#include "battle/scene/level/GameObstacle.h"

// Obstacles, and what the server puts on the board besides.

GameObstacle* LevelManager::GetObstacle(const Coordinate& pos) const { return _obstacles.Get(pos).Get(); }

bool LevelManager::RemoveObstacle(const Coordinate&) { return false; }

void LevelManager::RefreshObjects(const engine::Json&, bool) {}
