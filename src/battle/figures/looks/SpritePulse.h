#pragma once
#include "engine/core/Component.h"
#include "engine/core/Curve.h"

namespace engine {
class SpriteRenderer;
}

// Lets a picture fade and return, also while the game stands still.
class SpritePulse : public engine::Component {
  public:
    engine::Curve AlphaCurve{};
    float AlphaSpeed = 0;  // runs of AlphaCurve in each second
    float AlphaMod = 1;

    void OnCreated() override;
    void OnFrame() override;

  private:
    engine::Ref<engine::SpriteRenderer> _renderer{};
};
