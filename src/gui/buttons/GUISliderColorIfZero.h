#pragma once
#include "gui/buttons/GUISlider.h"
#include "gui/elements/GUIElement.h"

// Gives a slider another colour while its value is 0, such as a volume that is off.
class GUISliderColorIfZero : public GUIElement {
  public:
    engine::Color NormalColorValueZero{};

    void DoAwake() override;

  private:
    void Show(float value);

    engine::Ref<GUISlider> _slider{};
    engine::Color _originalColor{};
};
