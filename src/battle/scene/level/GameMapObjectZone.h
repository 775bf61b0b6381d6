#pragma once
#include "battle/scene/level/GameMapObject.h"
#include "engine/core/Color.h"
#include "engine/core/Object.h"
#include "foundation/tiles/BoundingBox.h"

namespace engine {
class SpriteRenderer;
}

// Colours a block of tiles. Its data: [x, y, width, height, "r"]; red ground ("r") burns.
class GameMapObjectZone : public GameMapObject {
  public:
    // Both pictures lie below this object. GoalSprite marks a goal ("y").
    engine::Ref<engine::SpriteRenderer> tileSprite{}, GoalSprite{};
    engine::Color ColorBlue{}, ColorGreen{}, ColorRed{}, ColorYellow{};

    bool Burns(const Coordinate& tile) const { return _isRed && _tiles.IsPointInside(tile); }

    void Init(const engine::Json& data, bool instant) override;
    void Refresh(const engine::Json& data) override { Init(data, false); }

  private:
    BoundingBox _tiles{};
    bool _isRed = false;
};
