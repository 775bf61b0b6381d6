#pragma once
#include "battle/board/PathNode.h"
#include "engine/core/Color.h"
#include "engine/core/Component.h"
#include "engine/data/EnumNames.h"

#include <optional>

namespace engine {
class Sprite;
class SpriteRenderer;
}  // namespace engine

// One tile as it is shown: to walk to, to strike, to aim at.
class OverlayTile : public engine::Component {
  public:
    using SpritePointer = std::shared_ptr<engine::Sprite>;
    enum class ClickAction { None, Move, Melee, Ranged, TargetTile };

    Coordinate Pos{};
    int32_t Cost = -1;                        // the cost of the way to this tile
    PathNodePointer PathNode{};               // the way to this tile, as it was last shown; Hide keeps it
    ClickAction Action2 = ClickAction::None;  // what a tap on this tile does
    std::optional<Coordinate> Action2Pos{};   // which tile of the target is aimed at
    bool IsVisible = false;
    bool CanClick = true;
    bool CostsMore = false;  // standing there costs more than the walk: armor after a sprint, life in a fire

    void SetBaseLook(SpritePointer sprite, engine::Color color);  // without a picture only an overlay is seen
    void SetOverlayLook(SpritePointer sprite, engine::Color color);
    void HideOverlay();
    void SetGlow(bool glow);
    void Hide();

    void OnCreated() override;

  private:
    void Refresh();

    SpritePointer _baseSprite{}, _overlaySprite{};
    engine::Color _baseColor{}, _overlayColor{};
    bool _baseVisible = false, _overlayVisible = false, _glow = false;
    engine::Ref<engine::SpriteRenderer> _renderer{};
};
ENUM_NAMES(OverlayTile::ClickAction, None, Move, Melee, Ranged, TargetTile)
