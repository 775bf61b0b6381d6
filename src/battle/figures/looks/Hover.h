#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

// Floats up and down around its parent. The shadow is the smaller the higher it floats.
class Hover : public engine::Component {
  public:
    float Amp = 0.4f, Speed = 1.2f;
    engine::Ref<engine::Object> ShadowTransform{};
    float ShadowAmp = 0;

    void OnFrame() override;
};
