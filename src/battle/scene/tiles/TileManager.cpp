#include "battle/scene/tiles/TileManager.h"

#include "battle/figures/units/GameHero.h"
#include "battle/scene/level/GameObstacle.h"
#include "battle/scene/tiles/HoverGUI.h"
#include "battle/scene/tiles/OverlayTile.h"
#include "engine/authored/Registry.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Collider.h"

AUTHORED(TileManager, Component, TileTemplate, HoverGUITemplate, TileMoveSprite, TileSprintSprite,
         TileAttackSprite, TileMoveColor, TileMoveColorEnemy, TileSprintColor, TileAttackColor,
         TileAttackTileColor);

UnitMap TileManager::NoUnits;
ObstacleMap TileManager::NoObstacles;

void TileManager::OnCreated() { _collider = Host().Get<engine::BoxCollider>(); }

void TileManager::Init(const BoundingBox& bounds, int32_t sizeX, int32_t sizeY, UnitMap& units,
                       ObstacleMap& obstacles) {
    _bounds = bounds;
    _sizeX = sizeX;
    _sizeY = sizeY;
    _gameUnits = &units;
    _obstacles = &obstacles;
    MakeTiles();
}

void TileManager::MakeTiles() {}

// ---- places
// ------------------------------------------------------------------------------------------------

glm::vec3 TileManager::GetTilePosition(const Coordinate& pos) const {
    const engine::Transform& place = Host().Transform();
    return place.Position() + place.Right() * static_cast<float>(2 * pos.X - _sizeX + 1) +
           place.Forward() * static_cast<float>(2 * pos.Y - _sizeY + 1);
}

OverlayTile* TileManager::GetTile(const Coordinate& pos) const { return _tiles.Get(pos).Get(); }

OverlayTile* TileManager::GetMouseTilePosition(bool) const { return nullptr; }

std::optional<Coordinate> TileManager::GetMousePosition(bool prioritizeHeroColliders) const {
    const OverlayTile* tile = GetMouseTilePosition(prioritizeHeroColliders);
    return tile ? std::optional(tile->Pos) : std::nullopt;
}

// ---- taps
// --------------------------------------------------------------------------------------------------

TileManager::Tap TileManager::Click(bool) { return {}; }

bool TileManager::ClickTile(OverlayTile&, bool) { return false; }

bool TileManager::ClickHovertile(bool longClick) {
    OverlayTile* tile = HoverGUI ? HoverGUI->CurrentTile.Get() : nullptr;
    return tile && ClickTile(*tile, longClick);
}
