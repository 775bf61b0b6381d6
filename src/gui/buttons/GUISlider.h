#pragma once
#include "engine/ui/Control.h"

// A slider that tells where a finger went down.
class GUISlider : public engine::Slider {
  public:
    engine::Event<engine::PointerEvent> EventPointerDownOnBar{}, EventPointerDownOnHandle{};

    void OnPointerDown(const engine::PointerEvent& event) override;
};
