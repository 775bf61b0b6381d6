#pragma once
#include "battle/scene/tiles/TileManager.h"

#include <map>
#include <memory>

class GameHero;
class Indicator;
namespace engine {
class SpriteRenderer;
}

// Shows what a tap on a tile would do: the first tap shows it, the second one does it.
class HoverGUI : public engine::Component {
  public:
    // ---- set in the template ----
    engine::Ref<Indicator> IndicatorArrow{};
    engine::Ref<engine::SpriteRenderer> RendererArrow{}, RendererCrosshair{};
    std::shared_ptr<engine::Sprite> TileAttackUnitSprite{}, TileAttackSprite{};
    engine::Color TileAllyUnitColor{}, TileAttackUnitColor{}, TileAttackColor{}, TileAttackTileColor{};
    bool ShowUnitTargetsOnly = false;

    // How many tiles around its target the aimed card reaches; 0: it hits only the target's own tile.
    int32_t TargetTileRadius = 0;
    bool SparesFriends = true;               // whether the aimed card spares allies
    engine::Ref<OverlayTile> CurrentTile{};  // the tile that waits for its second tap

    bool ClickTile(OverlayTile& tile);  // false: the tap has only shown something
    void ShowTargetingForTile(OverlayTile& tile, GameHero& hero);
    void ShowAreaAroundTile(OverlayTile& tile, int32_t radius);
    void ClearTargeting();
    glm::vec3 MarkerPlace() const;           // the middle of the arrow or crosshair on the shown tile
    bool Marks(const GameHero& hero) const;  // whether the hero could be hit from the shown tile
    // Whether a card in play would work on the shown tile: 1 yes, -1 no, 0 if the tile makes no difference.
    int32_t SpecialRuleCardStatus(int32_t cardID) const;

    void OnStarted() override;

  private:
    TileManager& Grid() const;
    int32_t CheckSpecialRules(const Coordinate& pos, const GameHero& hero);

    TileManager::Tiles _shownTiles{};  // the tiles that are marked as hit
    std::map<int32_t, bool> _specialRuleCards{};
};
