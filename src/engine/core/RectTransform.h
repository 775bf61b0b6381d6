#pragma once
#include "engine/core/Transform.h"

namespace engine {

struct Rect {
    glm::vec2 Min{0, 0};
    glm::vec2 Size{0, 0};

    glm::vec2 Max() const { return Min + Size; }
    glm::vec2 Center() const { return Min + Size * 0.5f; }
    bool Contains(glm::vec2 p) const {
        return p.x >= Min.x && p.y >= Min.y && p.x < Min.x + Size.x && p.y < Min.y + Size.y;
    }
    friend bool operator==(const Rect&, const Rect&) = default;
};

// A rectangle that hangs in its parent's: size = (anchorMax - anchorMin) x parent size + size delta; its
// pivot point lies at parent corner + parent size x lerp(anchorMin, anchorMax, pivot) + anchored position. y
// points up. It turns about its pivot. Changing only the pivot moves the rectangle.
class RectTransform : public Transform {
  public:
    using Transform::Transform;

    glm::vec2 AnchorMin() const { return _anchorMin; }
    glm::vec2 AnchorMax() const { return _anchorMax; }
    glm::vec2 Pivot() const { return _pivot; }
    glm::vec2 AnchoredPosition() const { return _anchored; }
    glm::vec2 SizeDelta() const { return _sizeDelta; }
    void SetAnchors(glm::vec2 min, glm::vec2 max);
    void SetPivot(glm::vec2 pivot);
    void SetAnchoredPosition(glm::vec2 position);
    void SetSizeDelta(glm::vec2 delta);

    // Distances of the corners from their anchors.
    glm::vec2 OffsetMin() const { return _anchored - _sizeDelta * _pivot; }
    glm::vec2 OffsetMax() const { return _anchored + _sizeDelta * (glm::vec2(1) - _pivot); }
    void SetOffsets(glm::vec2 min, glm::vec2 max);

    glm::vec2 Size() const;
    void SetSize(glm::vec2 size);
    void SetWidth(float width) { SetSize({width, Size().y}); }
    void SetHeight(float height) { SetSize({Size().x, height}); }

    Rect Local() const { return {-_pivot * Size(), Size()}; }  // the rectangle, with the pivot at (0, 0)
    bool ContainsWorld(glm::vec3 point) const;
    void CopyFrom(const Transform& other) override;

  protected:
    void Resolve() const override;
    void PositionWritten() override;

  private:
    const RectTransform* ParentRect() const;
    glm::vec2 AnchorPoint(glm::vec2 parentSize, glm::vec2 parentPivot) const;

    glm::vec2 _anchorMin{0.5f, 0.5f}, _anchorMax{0.5f, 0.5f}, _pivot{0.5f, 0.5f};
    glm::vec2 _anchored{0, 0}, _sizeDelta{100, 100};
    mutable glm::vec2 _size{0, 0};
};

}  // namespace engine
