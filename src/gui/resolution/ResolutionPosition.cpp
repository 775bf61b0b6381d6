/*
 * Places the object from a base that is worked out once, on the first call that finds a
 * configuration.
 */
#include "gui/resolution/ResolutionPosition.h"

#include "engine/authored/Registry.h"
#include "foundation/look/GameConfig.h"

AUTHORED(ResolutionPosition, ResolutionBase, PositionSmall, PositionNormal, PositionBig);

void ResolutionPosition::ReScale() {
    const GameConfig* device = GameConfig::Instance.Get();
    engine::RectTransform* rect = Host().Rect();
    if (!rect || !device) return;
    // By the next call the local position already contains the offsets, which would be added
    // twice.
    if (!_original)
        _original =
            glm::vec2(rect->LocalPosition()) + device->Choose(glm::vec2(0), PositionNormal, PositionBig);
    rect->SetLocalPosition({*_original + PositionSmall, 0});
}
