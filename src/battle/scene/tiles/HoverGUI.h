#pragma once
#include "battle/scene/tiles/TileManager.h"

#include <map>
#include <memory>

class GameHero;
class Indicator;
namespace engine {
class SpriteRenderer;
}

// The first tap on a tile shows what would come of it, the second one does it.
class HoverGUI : public engine::Component {
  public:
    // ---- set in the template ----
    engine::Ref<Indicator> IndicatorArrow{};
    engine::Ref<engine::SpriteRenderer> RendererArrow{}, RendererCrosshair{};
    std::shared_ptr<engine::Sprite> TileAttackUnitSprite{}, TileAttackSprite{};
    engine::Color TileAllyUnitColor{}, TileAttackUnitColor{}, TileAttackColor{}, TileAttackTileColor{};
    bool ShowUnitTargetsOnly = false;

    int32_t TargetTileRadius = 0;            // of the card that is aimed; 0: only the tile
    bool SparesFriends = true;               // that card; else it concerns the hero who stands there
    engine::Ref<OverlayTile> CurrentTile{};  // waits for its second tap

    bool ClickTile(OverlayTile& tile);  // false: the tap has only shown something
    void ShowTargetingForTile(OverlayTile& tile, GameHero& hero);
    void ShowAreaAroundTile(OverlayTile& tile, int32_t radius);
    void ClearTargeting();
    bool Marks(const GameHero& hero) const;  // as one who could be hit from the shown tile
    // Whether a card in play would work from the shown tile: 1, -1, or 0 for one that does not depend on it.
    int32_t SpecialRuleCardStatus(int32_t cardID) const;

    void OnStarted() override;

  private:
    TileManager& Grid() const;
    int32_t CheckSpecialRules(const Coordinate& pos, const GameHero& hero);

    TileManager::Tiles _shownTiles{};  // with an overlay
    std::map<int32_t, bool> _specialRuleCards{};
};
