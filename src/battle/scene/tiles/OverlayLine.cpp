/*
 * Draws a way over the board as one raised line; TracePath fills and shows it, Hide switches it
 * off.
 */
#include "battle/scene/tiles/OverlayLine.h"

#include "battle/board/BattleBoard.h"
#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/scene/LineRenderer.h"

AUTHORED(OverlayLine, Component);

engine::Ref<OverlayLine> OverlayLine::Instance;

void OverlayLine::OnCreated() {
    if (engine::BecomeInstance(*this)) Hide();
}

void OverlayLine::TracePath(const Coordinate& start, const PathNode& end) {
    auto* line = Host().Get<engine::LineRenderer>();
    if (!line) return;
    const auto point = [](const Coordinate& tile) {
        return BattleBoard::Instance().TilePosition(tile) + glm::vec3(0, 0.15F, 0);
    };
    line->Points.clear();
    // PathNodeHere leads backwards, so the points run from the end to the start. A chain from
    // PathFinding::GetValidMoveNodes does not contain the start tile, which is why it is added
    // last.
    for (const PathNode* node = &end; node; node = node->PathNodeHere.get())
        line->Points.push_back(point(node->Pos));
    line->Points.push_back(point(start));
    Host().SetActive(true);
}

void OverlayLine::Hide() { Host().SetActive(false); }
