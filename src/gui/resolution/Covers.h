#pragma once
#include "engine/core/Component.h"

// Enlarges a picture until it fills its parent, whatever the screen's shape.
class Covers : public engine::Component {
  public:
    void OnEnabled() override { Fit(); }
    void OnMoved() override { Fit(); }

  private:
    void Fit();
};
