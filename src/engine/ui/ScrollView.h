#pragma once
#include "engine/ui/PointerEvents.h"

#include <vector>

namespace engine {

// A window onto a longer content, moved by a finger. What lies outside is not drawn and not hit. The position
// always follows from the content's place, which other code may move or resize. Switched off, it still clips
// but can't be dragged.
class ScrollView : public Component, public HearsDrag {
  public:
    ScrollView() : Component(ComponentKind::Clip) {}
    Ref<Object> Content{};
    bool Horizontal = false, Vertical = true;
    float Elasticity = 0.1f;  // seconds in which content that was pulled too far comes back; 0: it can't be
    float Deceleration = 0.135f;  // the part of its speed that is left after a second
    Event<glm::vec2> Moved{};     // once in a frame in which the position has changed

    // The view around a content, found upwards.
    static ScrollView* Around(const Object& content);

    // 0 to 1 on each axis; vertically 1 is the top. Content that fits stands at 0 across and 1 down.
    glm::vec2 Position() const;
    void SetPosition(glm::vec2 position);
    void SetHorizontal(float position) { SetPosition({position, Position().y}); }
    void SetVertical(float position) { SetPosition({Position().x, position}); }
    void StopMovement();
    glm::vec2 ViewSize() const;

    void OnLateFrame() override;
    void OnDisabled() override;
    void OnDragBegin(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnDragEnd(const PointerEvent&) override;

  private:
    // The largest offset of the content; the least is 0.
    glm::vec2 Range() const;
    glm::vec2 Offset() const;  // from the view's left and top edge, both positive while scrolled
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
