/*
 * Stores the slider's normal colour on awake, then swaps that colour at each Changed event by
 * whether the value is exactly 0.
 */
#include "gui/buttons/GUISliderColorIfZero.h"

#include "engine/authored/Registry.h"

AUTHORED(GUISliderColorIfZero, GUIElement, NormalColorValueZero);

void GUISliderColorIfZero::DoAwake() {
    _slider = Host().Get<GUISlider>();
    if (!_slider) return;
    // Read before Show can replace it, since this is the colour that Show restores.
    _originalColor = _slider->Colors().Normal;
    _slider->Changed.Add(this, &GUISliderColorIfZero::Show);
}

void GUISliderColorIfZero::Show(float value) {
    engine::ColorBlock colors = _slider->Colors();
    colors.Normal = value == 0 ? NormalColorValueZero : _originalColor;
    _slider->SetColors(colors);
}
