#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/camera/LevelCamera.h"
#include "battle/scene/tiles/OverlayTile.h"

// Taps and drags on the board, and what they can lead to.

void LevelManager::ClickDown() {}

bool LevelManager::ClickDownLong() { return false; }

void LevelManager::DoHoldDown() {
    if (CameraTarget) CameraTarget->TrackMovement();
}

void LevelManager::StopHoldDown() {
    if (CameraTarget) CameraTarget->StopTracking();
}

void LevelManager::SelectHero() {}

bool LevelManager::MoveOrAttackClicked(const Coordinate&, OverlayTile&, GameUnit*, bool) { return false; }

bool LevelManager::IsOnCrossHair() const { return false; }

GameUnit* LevelManager::GetUnitAtCurrentTile() const { return nullptr; }

void LevelManager::ComputePathfinding() {}

void LevelManager::ComputePathfinding(GameHero&) {}
