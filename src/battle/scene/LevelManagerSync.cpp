#include "battle/board/LogAction.h"
#include "battle/scene/LevelManager.h"

// Keeps the battle in step with the server's, and its log.

void LevelManager::VerifyGameSync(std::string_view) {}

void LevelManager::CheckExpiry() {}

void LevelManager::TryExpireGame() {}

void LevelManager::LogAction(const ::LogAction& entry) { _logLines.push_back(entry.ToLogString()); }

std::string LevelManager::GetLog() { return {}; }

void LevelManager::RestoreLog() {}

void LevelManager::StoreLog() {}
