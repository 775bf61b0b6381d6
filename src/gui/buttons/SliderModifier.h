#pragma once
#include "engine/ui/Control.h"
#include "engine/ui/Image.h"

// Hides the fill image of a slider at its minimum, since the image's borders would still show.
class SliderModifier : public engine::Component {
  public:
    void OnCreated() override;
    void OnEnabled() override { Refresh(); }

  private:
    void Refresh();

    engine::Ref<engine::Slider> _slider{};
    engine::Ref<engine::Image> _fillImage{};
};
