/*
 * Switches the slider's fill image on or off whenever the value changes or the component is
 * enabled.
 */
#include "gui/buttons/SliderModifier.h"

#include "engine/authored/Registry.h"

AUTHORED(SliderModifier, Component);

void SliderModifier::OnCreated() {
    _slider = Host().Get<engine::Slider>();
    if (!_slider) return;
    if (_slider->Fill) _fillImage = _slider->Fill->GetBelow<engine::Image>(engine::Parts::All);
    _slider->Changed.Add(this, [this](float) { Refresh(); });
    // Changed tells only of later changes, so the starting value is handled here.
    Refresh();
}

void SliderModifier::Refresh() {
    // Either may be null, as a slider need not be there or have a Fill.
    if (_slider && _fillImage) _fillImage->SetOn(_slider->Value() > _slider->Minimum());
}
