/*
 * Runs a countdown from the press on: if OnFrame brings it to 0, the press is long, and if the
 * finger is lifted before that, it is a click.
 */
#include "gui/buttons/LongPress.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"

AUTHORED(LongPress, Component, onClick, onLongPress);

namespace {

constexpr float LongPressSeconds = 0.7f;

}  // namespace

void LongPress::OnPointerDown(const engine::PointerEvent&) { _longPress = LongPressSeconds; }

void LongPress::OnFrame() {
    if (_longPress <= 0) return;
    _longPress -= engine::Clock::UnscaledDelta();
    if (_longPress <= 0) onLongPress.Raise();
}

void LongPress::OnPointerUp(const engine::PointerEvent& event) {
    // Must be read before Forget, which resets the countdown. A press that something else has
    // taken is no click.
    const bool isClick = _longPress > 0 && !event.Taken;
    Forget();
    if (isClick) onClick.Raise();
}
