#pragma once
#include "engine/ui/Control.h"
#include "engine/ui/Image.h"

// Hides the fill of an empty slider, whose borders would still show.
class SliderModifier : public engine::Component {
  public:
    void OnCreated() override;
    void OnEnabled() override { Refresh(); }

  private:
    void Refresh();

    engine::Ref<engine::Slider> _slider{};
    engine::Ref<engine::Image> _fillImage{};
};
