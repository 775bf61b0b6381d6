#pragma once
#include "engine/core/Component.h"
#include "engine/ui/Graphic.h"

// Gives its graphic a lighter and stronger shade of a colour, or a darker and paler one.
// No asset uses it yet.
class ImageColorModifier : public engine::Component {
  public:
    // -1 to 1: how far the lightness moves towards white, and by which part the saturation grows
    float Lightness = 0, Saturation = 0;

    void SetColor(const engine::Color& color);
    engine::Graphic* Graphic();  // the first graphic on this object or below it

  private:
    engine::Ref<engine::Graphic> _graphic{};
};
