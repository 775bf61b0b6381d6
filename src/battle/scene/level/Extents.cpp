#include "battle/scene/level/Extents.h"

#include "battle/scene/LevelManager.h"
#include "battle/scene/camera/LevelCamera.h"
#include "battle/scene/level/GameObstacle.h"
#include "foundation/scene/GizmoUtil.h"

namespace {

constexpr glm::vec3 HalfATile{1, 0, 1};

}  // namespace

void ShowExtents(const LevelManager& board) {
    const BoundingBox& bounds = board.LevelBounds;
    const glm::vec2 size = bounds.GetSize();
    GizmoUtil::DrawBox(board.TilePosition({bounds.MinX, bounds.MinY}) - HalfATile, size.x, size.y);
    for (const GameObstacle* obstacle : board.ObstacleContainer()->GetAllBelow<GameObstacle>())
        GizmoUtil::DrawBox(obstacle->Host().Transform(), 1, 1, obstacle->Size.x, obstacle->Size.y);
    if (!board.CameraTarget) return;
    const LevelCamera& view = *board.CameraTarget;
    const glm::vec3 reach = (view.MaxPosition - view.MinPosition) / 2.F;
    GizmoUtil::DrawBox(view.MinPosition, reach.x, reach.z);
}
