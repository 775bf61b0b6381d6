/*
 * Shows controls in a fixed look without a player, by disabling them or sending them pointer
 * events whenever the object is enabled. With Normal they are left as they are.
 */
#include "engine/authored/Registry.h"
#include "engine/core/Object.h"
#include "engine/ui/Control.h"

namespace {

// Puts all controls below it into one state, as if pressed or disabled.
class GalleryStates : public engine::Component {
  public:
    engine::Look Shown = engine::Look::Normal;

    void OnEnabled() override {
        for (auto* control : Host().GetAllBelow<engine::Control>()) {
            engine::PointerEvent event;
            // For a slider the event names the handle as the thing that was hit.
            if (const auto* slider = dynamic_cast<engine::Slider*>(control)) event.Hit = slider->Handle;
            if (Shown == engine::Look::Disabled) control->SetInteractable(false);
            if (Shown == engine::Look::Pressed) control->OnPointerEnter(event);
            if (Shown == engine::Look::Pressed || Shown == engine::Look::Highlighted)
                control->OnPointerDown(event);
        }
    }
};
AUTHORED(GalleryStates, Component, Shown);

}  // namespace
