#pragma once
#include "battle/scene/level/BoardMaps.h"
#include "battle/scene/tiles/HeroReach.h"
#include "battle/scene/tiles/OverlayTile.h"
#include "engine/core/Event.h"
#include "engine/core/Object.h"
#include "engine/data/EnumNames.h"
#include "foundation/tiles/BoundingBox.h"

#include <functional>
#include <glm/vec3.hpp>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class GameHero;
class HoverGUI;
class ServerCard;
namespace engine {
struct Ray;
}

// The tiles over the ground: where the selected hero can go, whom he can hit, where a card can be aimed.
// Finds the tile below a tap, and calls the function that was given when the tiles were shown. It also knows
// where each tile lies.
class TileManager : public engine::Component {
  public:
    enum class TileGridState {
        NoSelected,
        HeroSelected,
        HeroMoving,
        HeroTargetingMelee,
        HeroTargetingRange,
        HeroTargetingTile,
        EnemySelected
    };
    // Returns whether the tap has started something. `unit` may be none.
    using TileClicked =
        std::function<bool(const Coordinate& pos, OverlayTile& tile, GameUnit* unit, bool longClick)>;
    using Aim = HeroReach::Aim;
    using Faction = HeroReach::Faction;
    using Tiles = HeroReach::Tiles;

    HeroReach Reach{*this};  // whom a hero can hit, and why not the others

    // ---- set in the scene ----
    engine::Ref<engine::Object> TileTemplate{}, HoverGUITemplate{};
    std::shared_ptr<engine::Sprite> TileMoveSprite{}, TileSprintSprite{}, TileAttackSprite{};
    engine::Color TileMoveColor{}, TileMoveColorEnemy{}, TileSprintColor{}, TileBurningColor{},
        TileAttackColor{}, TileAttackTileColor{};

    engine::Event<> ClearTiles{};  // raised when all tiles are hidden

    // The board owns both maps.
    void Init(const BoundingBox& bounds, int32_t sizeX, int32_t sizeY, UnitMap& units,
              ObstacleMap& obstacles);

    // ---- places ----
    glm::vec3 GetTilePosition(const Coordinate& pos) const;  // the tile's middle, also outside of the board
    OverlayTile* GetTile(const Coordinate& pos) const;       // none outside of the board
    // The tile that a tap at this point means: it may be that of a unit, a crosshair or an arrow. With
    // `prioritizeHeroColliders` a figure is always meant, also before a tile to walk to.
    OverlayTile* GetMeantTile(glm::vec2 screen, bool prioritizeHeroColliders = false) const;
    OverlayTile* GetMouseTilePosition(bool prioritizeHeroColliders) const;  // the same for the finger
    std::optional<Coordinate> GetMousePosition(bool prioritizeHeroColliders) const;

    // ---- taps ----
    struct Tap {
        // None if the tap missed the board, or hit a shown tile while no function is set for taps on tiles.
        std::optional<Coordinate> Pos{};
        bool VisibleTile = false;  // true if the tap hit a tile that was shown
        bool WasAction = false;    // the tap has started something
    };
    Tap Click(bool longClick);
    bool ClickTile(OverlayTile& tile, bool longClick);
    bool ClickHovertile(bool longClick);  // taps the tile that waits for its second tap

    // ---- what is shown; functions that take `clicked` first hide everything else ----
    void ShowMovementAndAttack(GameHero& hero, TileClicked clicked);
    void ShowFullMovement(GameHero& hero, TileClicked clicked);
    void ShowMeleeAttack(GameHero& hero, TileClicked clicked);
    void ShowRangedAttack(GameHero& hero, const Aim& aim, TileClicked clicked);
    void ShowCardTargetHero(GameHero& hero, const ServerCard& card, bool adjacentOnly, const Aim& aim,
                            TileClicked clicked);
    void ShowCardTargetTile(GameHero& hero, const ServerCard& card, const Aim& aim, int32_t targetRadius,
                            TileClicked clicked);
    void ShowCurrentTargets(GameHero& hero);                     // the targets of the hero's own attacks
    void MarkTargetsOf(GameHero& hero, const ServerCard* card);  // unmarks all others; no card: marks none
    void HideAllTiles();
    void HideTiles();  // also forgets what taps on tiles would do, and shows the hand

    TileGridState GridState() const { return _gridState; }
    void SetGridState(TileGridState state);
    const std::vector<engine::Ref<OverlayTile>>& ShownTiles() const { return _shownTiles; }
    engine::Ref<::HoverGUI> HoverGUI{};
    const BoundingBox& Bounds() const { return _bounds; }
    const UnitMap& GameUnits() const { return *_gameUnits; }
    const ObstacleMap& Obstacles() const { return *_obstacles; }

    GameHero* GetMarkedBelowFinger() const;
    std::vector<OverlayTile*> GetActiveTilesNextToEnemies() const;  // for tutorials

  private:
    using SpritePointer = OverlayTile::SpritePointer;

    void MakeTiles();
    OverlayTile* GetTileOfSign(const engine::Ray& ray) const;
    const GameUnit* GetUnitOfCrosshair(const engine::Ray& ray) const;
    bool Hides(const GameUnit& unit, const OverlayTile& tile, const engine::Ray& ray) const;
    const GameUnit* GetSeenUnit(const engine::Ray& ray) const;  // the unit whose figure the ray meets first
    // The unit that the finger has just missed: the collider around a figure is larger than the figure.
    const GameUnit* GetUnitBeside(const engine::Ray& ray) const;
    OverlayTile* GetTileAt(glm::vec3 point) const;
    void Begin(TileClicked clicked);     // hides all that was shown before
    void UnmarkUnits(bool hideCircles);  // hides the units' crosshairs
    void Show(OverlayTile& tile, OverlayTile::ClickAction action, const SpritePointer& sprite,
              engine::Color color);
    int32_t ShowAdjacentTiles(GameHero& hero, Faction whom, bool isAttack, const ServerCard* card);
    int32_t ShowRangedTiles(GameHero& hero, const Aim& aim, const ServerCard* card);
    int32_t ShowTargetTiles(GameHero& hero, const Aim& aim, int32_t targetRadius, bool onlyValidMoveTiles);
    void ShowMovementTiles(GameHero& hero, bool showFullMove);

    static UnitMap NoUnits;
    static ObstacleMap NoObstacles;

    TileGridState _gridState = TileGridState::NoSelected;
    engine::Ref<engine::Object> _tileContainer{};
    Tiles _tiles{};
    TileClicked _clickCallback{};
    glm::vec3 _tappedAt{0};  // the point on the ground that was tapped last
    BoundingBox _bounds{};
    int32_t _sizeX = 0, _sizeY = 0;
    UnitMap* _gameUnits = &NoUnits;
    ObstacleMap* _obstacles = &NoObstacles;
    std::vector<engine::Ref<OverlayTile>> _shownTiles{};
};
ENUM_NAMES(TileManager::TileGridState, NoSelected, HeroSelected, HeroMoving, HeroTargetingMelee,
           HeroTargetingRange, HeroTargetingTile, EnemySelected)
