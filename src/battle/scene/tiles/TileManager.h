#pragma once
#include "battle/scene/level/BoardMaps.h"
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
    enum class Faction { Ally, Enemy, All };
    // Returns whether the tap has started something. `unit` may be none.
    using TileClicked =
        std::function<bool(const Coordinate& pos, OverlayTile& tile, GameUnit* unit, bool longClick)>;
    using Heroes = std::vector<engine::Ref<GameHero>>;
    using Tiles = engine::OrderedMap<Coordinate, engine::Ref<OverlayTile>>;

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
    struct Aim {
        bool LineOfSight = true, CheckRange = true;
        int32_t RangeMod = 0;
        int32_t IgnoreObstaclesMod = 0;  // how many obstacles may stand in the way
        Faction Whom = Faction::Enemy;
        bool IsAttack = true;
        bool BesideToo = false;  // also reaches adjacent targets, which a bow cannot
        bool NeedsRoom = false;  // the aimed tile must be free
    };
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
    const UnitMap& GameUnits() const { return *_gameUnits; }
    const ObstacleMap& Obstacles() const { return *_obstacles; }

    // ---- whom a hero can reach; a large unit is listed once for each of its tiles ----
    Heroes GetPossibleMeleeTargets(const GameHero& hero, Faction whom, bool isAttack) const;
    // Also sets TmpPos of each target to the tile at which the hero aims.
    Heroes GetPossibleRangedTargets(const GameHero& hero, const Aim& aim) const;
    // The heroes whom the player can choose for this card, or whom it hits.
    Heroes GetTargetsOf(const GameHero& hero, const ServerCard& card) const;
    // The faction on which a card that is no attack can be played.
    static Faction WhomOf(const ServerCard& card);
    // The reason why the hero cannot hit this target, without a card or with this one, as the player reads
    // it. Empty if he can, or if the target is not one for an attack or this card.
    std::string WhyNotHit(const GameHero& hero, const GameHero& target, const ServerCard* card) const;
    // WhyNoUse: the reason why the card would change nothing for `hero`. WhyNobodyHasUse: the reason why it
    // would change nothing for anybody on whom `hero` can play it. Empty if it would.
    std::string WhyNoUse(const GameHero& hero, const ServerCard& card) const;
    std::string WhyNobodyHasUse(const GameHero& hero, const ServerCard& card) const;
    GameHero* GetMarkedBelowFinger() const;
    // `origin`: the tile from which the hero would aim; none: his own.
    Tiles ComputeTargetTiles(const GameHero& hero, const std::optional<Coordinate>& origin, const Aim& aim,
                             bool onlyValidMoveTiles) const;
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
    // Whether the hero could aim at another unit if nothing blocked the line of sight.
    bool HasHiddenTargets(const GameHero& hero, Aim aim) const;
    Heroes GetReceiversOf(const GameHero& hero, const ServerCard& card) const;
    std::string WhyNotReceived(const GameHero& target, const GameHero& from, const ServerCard& card) const;
    bool CanReceive(const GameHero& target, const GameHero& from, const ServerCard& card) const {
        return WhyNotReceived(target, from, card).empty();
    }
    // Why the card cannot be played on any other unit: the reason of the first one in sight, if there is one.
    std::string WhyNobodyReceives(const GameHero& hero, const ServerCard& card, const Aim& aim) const;
    std::optional<Coordinate> GetAimedTile(const GameHero& hero, const GameHero& target,
                                           const Aim& aim) const;
    void Begin(TileClicked clicked);     // hides all that was shown before
    void UnmarkUnits(bool hideCircles);  // hides the units' crosshairs
    void Show(OverlayTile& tile, OverlayTile::ClickAction action, const SpritePointer& sprite,
              engine::Color color);
    int32_t ShowAdjacentTiles(GameHero& hero, Faction whom, bool isAttack, const ServerCard* card);
    int32_t ShowRangedTiles(GameHero& hero, const Aim& aim, const ServerCard* card);
    int32_t ShowTargetTiles(GameHero& hero, const Aim& aim, int32_t targetRadius, bool onlyValidMoveTiles);
    void ShowMovementTiles(GameHero& hero, bool showFullMove);

    static constexpr const char* SightBlocked = "line of sight is blocked";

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
ENUM_NAMES(TileManager::Faction, Ally, Enemy, All)
