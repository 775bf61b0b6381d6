#pragma once
#include "engine/ui/PointerEvents.h"

#include <vector>

namespace engine {

// A window onto a longer content, moved by a finger. What lies outside is not drawn and not hit. The position
// is computed from the content's place, so other code may move or resize the content. Switched off, the view
// clips but can't be dragged.
class ScrollView : public Component, public HearsDrag {
  public:
    ScrollView() : Component(ComponentKind::Clip) {}
    Ref<Object> Content{};
    bool Horizontal = false, Vertical = true;
    // Seconds in which an overshoot shrinks to a third; 0: the content can't be pulled beyond its ends.
    float Elasticity = 0.1f;
    float Deceleration = 0.135f;  // the part of the coasting speed that is left after a second
    Event<glm::vec2> Moved{};     // once in a frame in which the position has changed

    // The nearest scroll view above the content; null without one.
    static ScrollView* Around(const Object& content);

    // From 0 to 1 on each axis, and beyond while the content is pulled past its ends: x is 0 at the left, y
    // is 1 at the top. x is 0 if the content is no wider than the view, and y is 1 if it is no higher.
    glm::vec2 Position() const;
    void SetPosition(glm::vec2 position);
    void SetHorizontal(float position) { SetPosition({position, Position().y}); }
    void SetVertical(float position) { SetPosition({Position().x, position}); }
    void StopMovement();
    glm::vec2 ViewSize() const;

    void OnLateFrame() override;
    void OnDisabled() override;
    void OnHeld(const PointerEvent&) override { StopMovement(); }
    void OnDragBegin(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnDragEnd(const PointerEvent&) override;

  private:
    // The largest offset; the least is 0.
    glm::vec2 Range() const;
    glm::vec2 Offset() const;  // how far the content is scrolled to the right and down
    void SetOffset(glm::vec2 offset);
    glm::vec2 Overshoot(glm::vec2 offset) const;
    void ForgetOldPulls();

    struct Pull {
        double Time = 0;
        glm::vec2 Way{0, 0};
    };
    std::vector<Pull> _pulls{};  // movements of the finger in the last SpeedTime
    bool _dragged = false;
    glm::vec2 _velocity{0, 0}, _last{0, 0}, _lastPosition{0, 1};
};

}  // namespace engine
