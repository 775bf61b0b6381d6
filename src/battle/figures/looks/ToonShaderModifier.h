#pragma once
#include "engine/core/Component.h"

// How bright one part is, once a clip changes it.
class ToonShaderModifier : public engine::Component {
  public:
    float Brightness = 0;

    void OnCreated() override { _brightnessOld = Brightness; }
    void OnFrame() override;

  private:
    float _brightnessOld = 0;
};
