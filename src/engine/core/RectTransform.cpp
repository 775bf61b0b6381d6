/*
 * Works out a rectangle's size and position from its anchors, pivot, anchored position and size
 * delta, relative to the rectangle of its parent object. The setters store these inputs and call
 * MarkMoved if something changed; Resolve derives `_size` and the x and y of `_position` from
 * them, and PositionWritten goes the other way. Without a parent rectangle, size delta and
 * anchored position stand as they are.
 */
#include "engine/core/RectTransform.h"

#include "engine/core/Object.h"

namespace engine {

const RectTransform* RectTransform::ParentRect() const {
    const Object* parent = _host.Parent();
    return parent ? parent->Rect() : nullptr;
}

// Measured from the parent's pivot, not its corner. With a parent 800 wide, its pivot at 0.5 and
// both anchors at 1, x is 800 * (1 - 0.5) = 400.
glm::vec2 RectTransform::AnchorPoint(glm::vec2 parentSize, glm::vec2 parentPivot) const {
    return parentSize * (_anchorMin + (_anchorMax - _anchorMin) * _pivot - parentPivot);
}

void RectTransform::Resolve() const {
    glm::vec2 position = _anchored;
    _size = _sizeDelta;
    if (const RectTransform* parent = ParentRect()) {
        const glm::vec2 parentSize = parent->Size();
        _size += (_anchorMax - _anchorMin) * parentSize;
        position += AnchorPoint(parentSize, parent->_pivot);
    }
    _position.x = position.x;
    _position.y = position.y;
}

void RectTransform::PositionWritten() {
    _anchored = {_position.x, _position.y};
    if (const RectTransform* parent = ParentRect()) _anchored -= AnchorPoint(parent->Size(), parent->_pivot);
}

glm::vec2 RectTransform::Size() const {
    // Called for its effect on `_size`, which only Resolve writes.
    Matrix();
    return _size;
}

void RectTransform::SetAnchors(glm::vec2 min, glm::vec2 max) {
    if (min == _anchorMin && max == _anchorMax) return;
    _anchorMin = min;
    _anchorMax = max;
    MarkMoved();
}

void RectTransform::SetPivot(glm::vec2 pivot) {
    if (pivot == _pivot) return;
    _pivot = pivot;
    MarkMoved();
}

void RectTransform::SetAnchoredPosition(glm::vec2 position) {
    if (position == _anchored) return;
    _anchored = position;
    MarkMoved();
}

void RectTransform::SetSizeDelta(glm::vec2 delta) {
    if (delta == _sizeDelta) return;
    _sizeDelta = delta;
    MarkMoved();
    if (Object* parent = _host.Parent()) parent->TellChildrenChanged();
}

void RectTransform::SetOffsets(glm::vec2 min, glm::vec2 max) {
    SetSizeDelta(max - min);
    SetAnchoredPosition(min + (max - min) * _pivot);
}

void RectTransform::SetSize(glm::vec2 size) {
    const RectTransform* parent = ParentRect();
    // The inverse of Resolve: for a width of 600 with anchors 0 and 1 in a parent 800 wide, the
    // delta is 600 - 800 = -200.
    SetSizeDelta(parent ? size - (_anchorMax - _anchorMin) * parent->Size() : size);
}

void RectTransform::CopyFrom(const Transform& other) {
    // Goes first, so that the anchored position copied below has the last word over whatever the
    // base writes.
    Transform::CopyFrom(other);
    const auto* rect = dynamic_cast<const RectTransform*>(&other);
    if (!rect) return;
    _anchorMin = rect->_anchorMin;
    _anchorMax = rect->_anchorMax;
    _pivot = rect->_pivot;
    _anchored = rect->_anchored;
    _sizeDelta = rect->_sizeDelta;
}

bool RectTransform::ContainsWorld(glm::vec3 point) const {
    return Local().Contains(glm::vec2(ToLocal(point)));
}

}  // namespace engine
