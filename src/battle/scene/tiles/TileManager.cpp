/*
 * Lays out the board's tiles and turns a touch into the tile that is meant. Init comes first: it
 * stores the bounds and maps, makes the tiles and copies the HoverGUI. Click asks
 * GetMouseTilePosition for the tile, which weighs figures, crosshairs, icons and the ground, then
 * passes a visible tile to ClickTile. There HoverGUI may keep the tap as a preview, otherwise the
 * callback gets it. A tile is 2 units wide and the board's middle lies at this object's position.
 */
#include "battle/scene/tiles/TileManager.h"

#include "battle/figures/units/GameHero.h"
#include "battle/figures/units/TileIcon.h"
#include "battle/scene/choice/BoardChoice.h"
#include "battle/scene/level/GameObstacle.h"
#include "battle/scene/tiles/HoverGUI.h"
#include "battle/scene/tiles/OverlayTile.h"
#include "engine/authored/Registry.h"
#include "engine/core/Layers.h"
#include "engine/input/Input.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Collider.h"

#include <cmath>
#include <glm/geometric.hpp>

AUTHORED(TileManager, Component, TileTemplate, HoverGUITemplate, TileMoveSprite, TileSprintSprite,
         TileAttackSprite, TileMoveColor, TileMoveColorEnemy, TileSprintColor, TileBurningColor,
         TileAttackColor, TileAttackTileColor);

namespace {

constexpr int OnTheGround = 13;    // the layer of tiles
constexpr float Finger = 0.2F;     // units around the finger in which a figure still counts as tapped
constexpr float SamePlace = 0.5F;  // units: two taps this near count as the same place

bool IsMarked(const GameUnit& unit) { return unit.Crosshair && unit.Crosshair->Host().IsActive(); }

}  // namespace

UnitMap TileManager::NoUnits;
ObstacleMap TileManager::NoObstacles;

void TileManager::Init(const BoundingBox& bounds, int32_t sizeX, int32_t sizeY, UnitMap& units,
                       ObstacleMap& obstacles) {
    _bounds = bounds;
    _sizeX = sizeX;
    _sizeY = sizeY;
    _gameUnits = &units;
    _obstacles = &obstacles;
    // GetMouseTilePosition recognises the ground by a hit on this object, so the box has to span
    // the whole board: 2 units per tile.
    if (auto* ground = Host().Get<engine::BoxCollider>()) ground->Size = {2 * sizeX, 0.001F, 2 * sizeY};
    // Only after the sizes are stored, because GetTilePosition reads them.
    MakeTiles();
    SetGridState(TileGridState::NoSelected);
    if (!HoverGUITemplate) return;
    engine::Object& hover = engine::Copy(*HoverGUITemplate, &Host());
    hover.Transform().SetPosition(Host().Transform().Position());
    HoverGUI = hover.Get<::HoverGUI>();
}

void TileManager::MakeTiles() {
    _shownTiles.clear();
    _tiles.Clear();
    _tileContainer = engine::Object::Create("Tile Container 2", &Host());
    _tileContainer->SetLayer(OnTheGround);
    if (!TileTemplate) return;
    for (int32_t x = _bounds.MinX; x <= _bounds.MaxX; ++x)
        for (int32_t y = _bounds.MinY; y <= _bounds.MaxY; ++y) {
            engine::Object& object = engine::Copy(*TileTemplate, _tileContainer.Get());
            object.Transform().SetPosition(GetTilePosition({x, y}) + Host().Transform().Up() * 0.1F);
            object.Transform().SetLocalScale(2);
            object.Transform().SetLocalAngles({90, 0, 0});
            object.SetLayer(OnTheGround, true);
            auto& tile = *object.Get<OverlayTile>();
            tile.Pos = {x, y};
            object.SetName("Tile " + tile.Pos.ToString());
            tile.Hide();
            _tiles.Set(tile.Pos, tile);
        }
}

// ---- places -----------------------------------------------------------------------------------------------

glm::vec3 TileManager::GetTilePosition(const Coordinate& pos) const {
    const engine::Transform& place = Host().Transform();
    // Gives the middle of the tile. With _sizeX 10, x = 0 lies at -9 and x = 9 at 9 along Right,
    // so the board is centred on this object.
    return place.Position() + place.Right() * static_cast<float>(2 * pos.X - _sizeX + 1) +
           place.Forward() * static_cast<float>(2 * pos.Y - _sizeY + 1);
}

OverlayTile* TileManager::GetTile(const Coordinate& pos) const { return _tiles.Get(pos).Get(); }

// The tile of the unit whose figure is below the finger, else the tile on the ground there. The colliders
// around figures and crosshairs catch a finger that has just missed them.
OverlayTile* TileManager::GetMouseTilePosition(bool prioritizeHeroColliders) const {
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera || engine::Input::TouchCount() == 0) return nullptr;
    const engine::Ray ray = camera->ScreenRay(engine::Input::FirstTouch().Position);
    const BoardChoice::State choice = BoardChoice::OfBoard();
    // While a card is aimed, a marked hero at the finger comes before the other rules here.
    if (choice.What == BoardChoice::Step::AimsCard)
        if (const GameHero* marked = GetMarkedBelowFinger()) return GetTile(marked->Pos());
    OverlayTile *onGround = nullptr, *ofIcon = nullptr;
    for (const engine::RayHit& hit : engine::CastRayThrough(ray)) {
        const auto* icon = hit.Target->Get<TileIcon>();
        if (icon && !ofIcon) ofIcon = GetTile(icon->Pos);
        if (hit.Target == &Host()) onGround = GetTileAt(hit.Point);
    }
    // A second tap on a tile counts for the tile, even if an ally's figure has moved below the finger
    // meanwhile.
    const bool isSamePlace = glm::distance(engine::GroundPoint(ray), _tappedAt) < SamePlace;
    // At the same place only a marked figure can still take the tap from the chosen tile;
    // elsewhere any figure that blocks the way does.
    if (onGround && choice.Tile == onGround && !GetSeenUnit(ray, nullptr, isSamePlace)) return onGround;
    if (OverlayTile* meant = GetTileOfSeen(ray, onGround)) return meant;
    // Allies often stand before a tile that can be walked to: a near miss there means a marked enemy only.
    const bool walks = onGround && onGround->IsVisible && onGround->CanClick;
    if (const GameUnit* missed = GetMissedUnit(ray, camera->Host().Transform(), walks))
        return GetTile(missed->Pos());
    OverlayTile* ofHero = GetTileOfHero(ray);
    if (prioritizeHeroColliders && ofHero) return ofHero;
    if (ofIcon) return ofIcon;
    // A hero found by the collider layer yields to a ground tile that can be clicked, unless the
    // caller gave those colliders priority above.
    return ofHero && !(onGround && onGround->IsVisible && onGround->CanClick) ? ofHero : onGround;
}

// The tile of the unit whose figure the finger meets first, else of the unit on the ground tile. None without
// a unit, or if the unit does not block the way.
OverlayTile* TileManager::GetTileOfSeen(const engine::Ray& ray, OverlayTile* onGround) const {
    const GameUnit* meant = GetSeenUnit(ray, nullptr);
    if (!meant && onGround) meant = _gameUnits->Get(onGround->Pos).Get();
    if (!meant || !meant->BlockMovement()) return nullptr;
    const bool isShown = onGround && onGround->IsVisible && onGround->CanClick;
    // A large unit may cover several tiles: the touched one is kept if it is shown and clickable,
    // otherwise the unit's Pos() stands for it.
    return isShown && meant->IsOnPos(onGround->Pos) ? onGround : GetTile(meant->Pos());
}

const GameUnit* TileManager::GetSeenUnit(const engine::Ray& ray, const GameUnit* without,
                                         bool onlyMarked) const {
    const GameUnit* seen = nullptr;
    float nearest = engine::Collider::Reach;
    for (const auto& [pos, unit] : *_gameUnits) {
        if (!unit || unit == without || !unit->BlockMovement() || (onlyMarked && !IsMarked(*unit))) continue;
        const auto hit = unit->Cast(ray);
        // The smallest distance wins, so a figure in front hides the ones behind it. Starting from
        // Reach drops hits farther away.
        if (hit && *hit < nearest) seen = unit.Get(), nearest = *hit;
    }
    return seen;
}

const GameUnit* TileManager::GetMissedUnit(const engine::Ray& ray, const engine::Transform& eye,
                                           bool onlyMarked) const {
    // Tries right, left, down, up and the two lower diagonals, each about 0.2 units off (0.7 * 0.2
    // = 0.14 per axis on a diagonal). The first hit wins, not the nearest, so the order matters.
    // The selected unit is left out.
    for (const glm::vec2& way : {glm::vec2(1, 0), {-1, 0}, {0, -1}, {0, 1}, {0.7F, -0.7F}, {-0.7F, -0.7F}}) {
        const glm::vec3 aside = (eye.Right() * way.x + eye.Up() * way.y) * Finger;
        if (const GameUnit* unit =
                GetSeenUnit({ray.Origin + aside, ray.Direction}, GameUnit::Selected.Get(), onlyMarked))
            return unit;
    }
    return nullptr;
}

GameHero* TileManager::GetMarkedBelowFinger() const {
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera || engine::Input::TouchCount() == 0) return nullptr;
    const engine::Ray ray = camera->ScreenRay(engine::Input::FirstTouch().Position);
    const GameUnit* unit = GetSeenUnit(ray, nullptr);
    const OverlayTile* onGround = GetTileAt(engine::GroundPoint(ray));
    const GameUnit* standing = onGround ? _gameUnits->Get(onGround->Pos).Get() : nullptr;
    // An unmarked figure that the ray hits stays in unit, skips both fallbacks and makes the
    // result null, so a marked hero behind it is not picked.
    if (!unit && standing && IsMarked(*standing)) unit = standing;
    if (!unit) unit = GetMissedUnit(ray, camera->Host().Transform(), true);
    return unit && IsMarked(*unit) ? dynamic_cast<GameHero*>(_gameUnits->Get(unit->Pos()).Get()) : nullptr;
}

OverlayTile* TileManager::GetTileOfHero(const engine::Ray& ray) const {
    const auto layer = engine::Layers::Find("HeroColliders");
    const auto hit = layer ? engine::CastRay(ray, *layer) : std::nullopt;
    const auto* hero = hit ? hit->Target->GetAbove<GameHero>() : nullptr;
    return hero ? GetTile(hero->Pos()) : nullptr;
}

OverlayTile* TileManager::GetTileAt(glm::vec3 point) const {
    const engine::Transform& place = Host().Transform();
    // Reverses GetTilePosition: with _sizeX 10, a point at -9 becomes 1, and half of that is
    // floored to column 0. A plain cast would cut -0.5 to 0 as well, so a point just beside the
    // board would land on its first column. Reading world x and z holds only while Right and
    // Forward point along them.
    const glm::vec3 fromCorner = point - place.Position() + place.Right() * static_cast<float>(_sizeX) +
                                 place.Forward() * static_cast<float>(_sizeY);
    return GetTile({static_cast<int32_t>(std::floor(fromCorner.x / 2)),
                    static_cast<int32_t>(std::floor(fromCorner.z / 2))});
}

OverlayTile* TileManager::GetTileBelow(glm::vec2 screen) const {
    // Takes only the ground into account; a figure drawn over the place makes no difference.
    const engine::Camera* camera = engine::Camera::Main();
    return camera ? GetTileAt(engine::GroundPoint(camera->ScreenRay(screen))) : nullptr;
}

std::optional<Coordinate> TileManager::GetMousePosition(bool prioritizeHeroColliders) const {
    const OverlayTile* tile = GetMouseTilePosition(prioritizeHeroColliders);
    return tile ? std::optional(tile->Pos) : std::nullopt;
}

// ---- taps -------------------------------------------------------------------------------------------------

TileManager::Tap TileManager::Click(bool longClick) {
    OverlayTile* tile = GetMouseTilePosition(false);
    // A tile that is not visible is still reported, with VisibleTile false; a visible one without
    // a callback gives an empty Tap.
    if (!tile || (tile->IsVisible && !_clickCallback)) return {};
    // Set only after GetMouseTilePosition, which compares with the previous tap; set earlier, each
    // tap would seem to be at the same place. A tile was found, so camera and touch exist.
    _tappedAt = engine::GroundPoint(engine::Camera::Main()->ScreenRay(engine::Input::FirstTouch().Position));
    Tap tap{.Pos = tile->Pos, .VisibleTile = tile->IsVisible};
    if (tap.VisibleTile) tap.WasAction = ClickTile(*tile, longClick);
    return tap;
}

bool TileManager::ClickTile(OverlayTile& tile, bool longClick) {
    // Without a HoverGUI the first tap already reaches the callback.
    if (HoverGUI && !HoverGUI->ClickTile(tile)) return false;
    const TileClicked clicked = _clickCallback;  // a copy, since the call may show other tiles
    const Coordinate pos = tile.Pos;
    return clicked && clicked(pos, tile, _gameUnits->Get(pos).Get(), longClick);
}

bool TileManager::ClickHovertile(bool longClick) {
    OverlayTile* tile = HoverGUI ? HoverGUI->CurrentTile.Get() : nullptr;
    // Passing CurrentTile back counts as the second tap on it, so HoverGUI lets it through and the
    // callback runs.
    return tile && ClickTile(*tile, longClick);
}
