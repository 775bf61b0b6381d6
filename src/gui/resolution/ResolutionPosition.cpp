#include "gui/resolution/ResolutionPosition.h"

#include "engine/authored/Registry.h"
#include "gui/resolution/DeviceClass.h"

AUTHORED(ResolutionPosition, ResolutionBase, PositionSmall, PositionNormal, PositionBig);

void ResolutionPosition::ReScale() {
    const auto device = DeviceClass::Current();
    engine::RectTransform* rect = Host().Rect();
    if (!rect || !device) return;
    if (!_original)
        _original =
            glm::vec2(rect->LocalPosition()) + device->Choose(glm::vec2(0), PositionNormal, PositionBig);
    rect->SetLocalPosition({*_original + PositionSmall, 0});
}
