/*
 * Moves a content rectangle behind a view, by finger or by code, and lets it coast after a drag.
 * The scroll offset is not stored: it is computed from the content's place each time and written
 * back as a new local position. The drag handlers move the content and record each step, OnDragEnd
 * turns the recent steps into a speed, and OnLateFrame applies that speed, draws an overshoot back
 * and reports a changed position.
 */
#include "engine/ui/ScrollView.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"

#include <algorithm>
#include <cmath>

namespace engine {

AUTHORED(ScrollView, Component, Content, Horizontal, Vertical, Elasticity, Deceleration, Moved, StopMovement);

namespace {

constexpr float RestSpeed = 4;     // units a second below which a coasting content rests
constexpr float SpeedTime = 0.1f;  // seconds at the end of a drag: their movement gives the speed of coasting

}  // namespace

ScrollView* ScrollView::Around(const Object& content) { return content.GetAbove<ScrollView>(); }

glm::vec2 ScrollView::ViewSize() const { return Host().Rect() ? Host().Rect()->Size() : glm::vec2(0); }

glm::vec2 ScrollView::Range() const {
    const RectTransform* content = Content ? Content->Rect() : nullptr;
    return content ? glm::max(content->Size() - ViewSize(), glm::vec2(0)) : glm::vec2(0);
}

// With y pointing up, the vertical offset is the content's top minus the view's top: tops at 350
// and 200 give 150.
glm::vec2 ScrollView::Offset() const {
    const RectTransform* content = Content ? Content->Rect() : nullptr;
    if (!content || !Host().Rect()) return {0, 0};
    const Rect view = Host().Rect()->Local();
    const glm::vec2 at = glm::vec2(content->LocalPosition()) + content->Local().Min;
    return {view.Min.x - at.x, at.y + content->Size().y - view.Max().y};
}

void ScrollView::SetOffset(glm::vec2 offset) {
    RectTransform* content = Content ? Content->Rect() : nullptr;
    // A place that is not finite would spoil each later offset, since they are computed from it.
    if (!content || !std::isfinite(offset.x) || !std::isfinite(offset.y)) return;
    const glm::vec2 change = offset - Offset();
    glm::vec3 position = content->LocalPosition();
    if (Horizontal) position.x -= change.x;
    if (Vertical) position.y += change.y;
    content->SetLocalPosition(position);
}

// Signed: with a range of 600, an offset of -30 gives -30, 650 gives 50, and anything between the
// ends gives 0.
glm::vec2 ScrollView::Overshoot(glm::vec2 offset) const {
    return offset - glm::clamp(offset, glm::vec2(0), Range());
}

glm::vec2 ScrollView::Position() const {
    const glm::vec2 range = Range();
    const glm::vec2 offset = Offset();
    return {range.x > 0 ? offset.x / range.x : 0, range.y > 0 ? 1 - offset.y / range.y : 1};
}

void ScrollView::SetPosition(glm::vec2 position) {
    const glm::vec2 range = Range();
    // Otherwise the old speed would carry the content away from the new position in the next
    // OnLateFrame.
    StopMovement();
    SetOffset({range.x * position.x, range.y * (1 - position.y)});
}

void ScrollView::StopMovement() {
    _velocity = {0, 0};
    _pulls.clear();
}

void ScrollView::OnDisabled() {
    _dragged = false;
    StopMovement();
}

void ScrollView::OnDragBegin(const PointerEvent& event) {
    _dragged = true;
    // Starting at the press includes the way that the finger went before the drag began.
    _last = event.Pressed;
    StopMovement();
}

void ScrollView::OnDrag(const PointerEvent& event) {
    const glm::vec3 scale = Host().Transform().Scale();
    if (!_dragged || scale.x == 0 || scale.y == 0) return;
    glm::vec2 moved = (event.Position - _last) / glm::vec2(scale);
    _last = event.Position;
    moved.x = -moved.x;  // a finger that moves to the left scrolls to the right
    glm::vec2 offset = Offset();
    const glm::vec2 over = Overshoot(offset);
    // Beyond its ends the content follows the finger less and less.
    const glm::vec2 view = glm::max(ViewSize(), glm::vec2(1));
    // Only movement further outwards is damped. In a view of 400, an overshoot of 40 leaves 0.55 -
    // 0.1 = 0.45 of it; from 220 on, nothing.
    for (int i = 0; i < 2; ++i)
        if (over[i] * moved[i] > 0)
            moved[i] *= Elasticity > 0 ? std::max(0.f, 0.55f - std::abs(over[i]) / view[i]) : 0;
    offset += moved;
    SetOffset(Elasticity > 0 ? offset : glm::clamp(offset, glm::vec2(0), Range()));
    ForgetOldPulls();
    _pulls.push_back({Clock::UnscaledTime(), moved});
}

void ScrollView::ForgetOldPulls() {
    const double since = Clock::UnscaledTime() - SpeedTime;
    std::erase_if(_pulls, [&](const Pull& pull) { return pull.Time <= since; });
}

void ScrollView::OnDragEnd(const PointerEvent&) {
    _dragged = false;
    ForgetOldPulls();
    // Three steps of 10 units give 300 units a second. A finger that rests for SpeedTime before it
    // lifts leaves no speed.
    for (const Pull& pull : _pulls) _velocity += pull.Way / SpeedTime;
    _pulls.clear();
}

void ScrollView::OnLateFrame() {
    const float delta = Clock::UnscaledDelta();
    if (!_dragged) {
        glm::vec2 offset = Offset();
        const glm::vec2 over = Overshoot(offset);
        if (over != glm::vec2(0) || _velocity != glm::vec2(0)) {
            for (int i = 0; i < 2; ++i) {
                if (over[i] != 0) {
                    _velocity[i] = 0;
                    // The exponential makes the return independent of the frame rate: with 0.1 and
                    // a frame of 0.02 seconds, 50 shrinks to about 41. The last half unit is
                    // dropped at once.
                    offset[i] -= Elasticity > 0 && std::abs(over[i]) > 0.5f
                                     ? over[i] * (1 - std::exp(-delta / Elasticity))
                                     : over[i];
                } else {
                    _velocity[i] *= std::pow(Deceleration, delta);
                    if (std::abs(_velocity[i]) < RestSpeed) _velocity[i] = 0;
                    offset[i] += _velocity[i] * delta;
                }
            }
            SetOffset(offset);
        }
    }
    const glm::vec2 position = Position();
    if (position == _lastPosition) return;
    // Stored before the event, so that a handler that scrolls again causes another event in the
    // next frame.
    _lastPosition = position;
    Moved.Raise(position);
}

}  // namespace engine
