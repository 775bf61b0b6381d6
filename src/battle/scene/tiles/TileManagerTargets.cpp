/*
 * Answers its questions about targets and aimable tiles with an empty container, whatever hero,
 * faction or aim is passed in, so a caller that loops over the result has nothing to do.
 */
#include "battle/figures/units/GameHero.h"
#include "battle/scene/tiles/OverlayTile.h"
#include "battle/scene/tiles/TileManager.h"

// Whom a hero can reach, and where a card can be aimed.

TileManager::Heroes TileManager::GetPossibleMeleeTargets(const GameHero&, Faction, bool) const { return {}; }

TileManager::Heroes TileManager::GetPossibleRangedTargets(const GameHero&, const Aim&) const { return {}; }

TileManager::Tiles TileManager::ComputeTargetTiles(const GameHero&, const std::optional<Coordinate>&,
                                                   const Aim&, bool) const {
    return {};
}

std::vector<OverlayTile*> TileManager::GetActiveTilesNextToEnemies() const { return {}; }
