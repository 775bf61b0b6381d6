#pragma once
#include "foundation/sound/GUISoundEffect.h"
#include "gui/elements/GUIElement.h"

// Other sounds for a slider's bar and for its handle.
class GUISliderSounds : public GUIElement {
  public:
    GUISoundEffect ClickBarSound{}, ClickHandleSound{}, ChangeValueSound{};
    void DoAwake() override;
};
