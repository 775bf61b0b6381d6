#pragma once
#include "foundation/sound/GUISoundEffect.h"
#include "gui/elements/GUIElement.h"

// Plays different sounds for touches of a slider's bar and of its handle.
class GUISliderSounds : public GUIElement {
  public:
    GUISoundEffect ClickBarSound{}, ClickHandleSound{}, ChangeValueSound{};
    void DoAwake() override;
};
