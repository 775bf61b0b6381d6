#include "battle/figures/units/GameHero.h"
#include "battle/scene/tiles/HoverGUI.h"
#include "battle/scene/tiles/OverlayTile.h"
#include "battle/scene/tiles/TileManager.h"

// Which tiles are shown, and who hears of taps on them.

void TileManager::SetGridState(TileGridState state) { _gridState = state; }

void TileManager::ShowMovementAndAttack(GameHero&, TileClicked clicked) {
    _clickCallback = std::move(clicked);
}
void TileManager::ShowFullMovement(GameHero&, TileClicked clicked) { _clickCallback = std::move(clicked); }
void TileManager::ShowMeleeAttack(GameHero&, TileClicked clicked) { _clickCallback = std::move(clicked); }
void TileManager::ShowRangedAttack(GameHero&, const Aim&, TileClicked clicked) {
    _clickCallback = std::move(clicked);
}
void TileManager::ShowCardTargetHero(GameHero&, const ServerCard&, bool, const Aim&, TileClicked clicked) {
    _clickCallback = std::move(clicked);
}
void TileManager::ShowCardTargetTile(GameHero&, const ServerCard&, const Aim&, int32_t, TileClicked clicked) {
    _clickCallback = std::move(clicked);
}
void TileManager::ShowCurrentTargets(GameHero&) {}

void TileManager::Show(OverlayTile& tile) { _shownTiles.emplace_back(tile); }
int32_t TileManager::ShowAdjacentTiles(GameHero&, Faction, bool, const ServerCard*) { return 0; }
int32_t TileManager::ShowRangedTiles(GameHero&, const Aim&, const ServerCard*) { return 0; }
int32_t TileManager::ShowTargetTiles(GameHero&, const Aim&, int32_t, bool) { return 0; }
void TileManager::ShowMovementTiles(GameHero&, bool) {}

void TileManager::HideAllTiles() {
    _shownTiles.clear();
    ClearTiles.Raise();
}

void TileManager::HideTiles() {
    _clickCallback = nullptr;
    SetGridState(TileGridState::NoSelected);
    HideAllTiles();
}
