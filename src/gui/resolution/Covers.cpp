#include "gui/resolution/Covers.h"

#include "engine/authored/Registry.h"
#include "engine/core/Object.h"
#include "engine/core/RectTransform.h"

#include <algorithm>

AUTHORED(Covers, Component);

void Covers::Fit() {
    engine::RectTransform* own = Host().Rect();
    const engine::Object* parent = Host().Parent();
    if (!own || !parent || !parent->Rect() || own->Size().x <= 0 || own->Size().y <= 0) return;
    const glm::vec2 needed = parent->Rect()->Size() / own->Size();
    const float scale = std::max({1.0F, needed.x, needed.y});
    if (own->LocalScale().x != scale) own->SetLocalScale(scale);
}
