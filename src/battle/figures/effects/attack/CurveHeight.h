#pragma once
#include "engine/core/Component.h"
#include "engine/core/Curve.h"

// Lifts the visible part of a projectile along an arc, while the projectile itself flies straight.
class CurveHeight : public engine::Component {
  public:
    float Duration = 0;  // seconds; a projectile sets the duration of its flight
    float Multiplier = 1;
    // The height is this curve times Multiplier. The curve's time from 0 to 1 stands for Duration.
    engine::Curve Curve{};

    void Begin(float duration);
    void OnFrame() override;

  private:
    float _time = 0;
};
