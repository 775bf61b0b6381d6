#pragma once
#include "engine/core/Component.h"
#include "engine/core/Curve.h"
#include "engine/ui/Graphic.h"

// Makes the graphic on its object pulse.
class AnimateElement : public engine::Component {
  public:
    bool Alpha = false;
    engine::Curve AlphaCurve{};  // opacity during one beat
    float AlphaSpeed = 1;        // beats a second, in real time
    float AlphaMod = 1;

    void OnFrame() override;

  private:
    engine::Ref<engine::Graphic> _graphic{};
};
