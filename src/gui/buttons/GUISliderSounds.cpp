/*
 * Subscribes to both press events of the GUISlider on the same object, so that a press plays
 * either the bar's or the handle's sound. Without such a slider it does nothing.
 */
#include "gui/buttons/GUISliderSounds.h"

#include "engine/authored/Registry.h"
#include "foundation/sound/SoundConfig.h"
#include "gui/buttons/GUISlider.h"

AUTHORED_RECORD(GUISoundEffect, SoundClip, Volume, UseDefault);
AUTHORED(GUISliderSounds, GUIElement, ClickBarSound, ClickHandleSound, ChangeValueSound);

void GUISliderSounds::DoAwake() {
    auto* slider = Host().Get<GUISlider>();
    if (!slider) return;
    // The sound is read through `this` at each press, so a later change of ClickBarSound takes
    // effect.
    slider->EventPointerDownOnBar.Add(this,
                                      [this](const auto&) { SoundConfig::PlayGUISound(ClickBarSound); });
    slider->EventPointerDownOnHandle.Add(
        this, [this](const auto&) { SoundConfig::PlayGUISound(ClickHandleSound); });
}
