#pragma once
#include "engine/core/Component.h"

// The brightness of one part, for clips to change. The value at the start has no effect.
// No asset uses it yet.
class ToonShaderModifier : public engine::Component {
  public:
    float Brightness = 0;

    void OnCreated() override { _brightnessOld = Brightness; }
    void OnFrame() override;

  private:
    float _brightnessOld = 0;
};
