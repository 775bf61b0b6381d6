#pragma once
#include "engine/ui/Control.h"

// A slider that reports whether a finger went down on its bar or on its handle.
class GUISlider : public engine::Slider {
  public:
    engine::Event<engine::PointerEvent> EventPointerDownOnBar{}, EventPointerDownOnHandle{};

    void OnPointerDown(const engine::PointerEvent& event) override;
};
