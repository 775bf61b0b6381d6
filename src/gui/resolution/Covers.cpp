/*
 * Measures the parent in multiples of the widget's own size and applies one uniform scale: the
 * larger ratio covers, the smaller one fits.
 */
#include "gui/resolution/Covers.h"

#include "engine/authored/Registry.h"
#include "engine/core/Object.h"
#include "engine/core/RectTransform.h"

#include <algorithm>

AUTHORED(Covers, Component);
AUTHORED(Fits, Component);

void ScalesToParent::Fit() {
    engine::RectTransform* own = Host().Rect();
    const engine::Object* parent = Host().Parent();
    if (!own || !parent || !parent->Rect() || own->Size().x <= 0 || own->Size().y <= 0) return;
    const float scale = ScaleFor(parent->Rect()->Size() / own->Size());
    if (scale > 0 && own->LocalScale().x != scale) own->SetLocalScale(scale);
}

// A 200 by 50 parent around a 100 by 100 widget gives room (2, 0.5): Covers scales by 2, Fits by
// 0.5.
float Covers::ScaleFor(glm::vec2 room) const { return std::max({1.0F, room.x, room.y}); }
float Fits::ScaleFor(glm::vec2 room) const { return std::min(room.x, room.y); }
