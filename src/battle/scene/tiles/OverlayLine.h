#pragma once
#include "battle/board/PathNode.h"
#include "engine/core/Component.h"

// The line along a way over the tiles.
// No asset uses it yet.
class OverlayLine : public engine::Component {
  public:
    static engine::Ref<OverlayLine> Instance;

    void TracePath(const Coordinate& start, const PathNode& end);
    void Hide();

    void OnCreated() override;
};
