/*
 * Raises one of two events for a press, depending on what was hit, before the base slider handles
 * the press.
 */
#include "gui/buttons/GUISlider.h"

#include "engine/authored/Registry.h"

AUTHORED(GUISlider, Slider, EventPointerDownOnBar, EventPointerDownOnHandle);

void GUISlider::OnPointerDown(const engine::PointerEvent& event) {
    // A press that hit nothing counts as one on the bar; without the first test it would match a
    // null Handle.
    if (event.Hit && event.Hit == Handle)
        EventPointerDownOnHandle.Raise(event);
    else
        EventPointerDownOnBar.Raise(event);
    Slider::OnPointerDown(event);
}
