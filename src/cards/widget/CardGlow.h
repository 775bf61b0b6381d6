#pragma once
#include "engine/core/Component.h"
#include "engine/core/Curve.h"

#include <glm/vec2.hpp>

// A band of sparkles that slides down over a card, rests, and slides again.
// No asset uses it yet.
class CardGlow : public engine::Component {
  public:
    float Duration = 1;
    engine::Curve ScaleCurve{};  // size during one run, read from the curve's end to its start

    void OnStarted() override;
    void OnFrame() override;

  private:
    void BeginLater();
    void Begin();

    float _timerDuration = 0, _timer = 0;  // length of the run and what is left of it, in seconds
    // The heights of the band's lower and upper edge: `.x` holds the value at the end of a run, `.y` that at
    // its start.
    glm::vec2 _min{0, 0}, _max{0, 0};
    float _scale = 1;
};
