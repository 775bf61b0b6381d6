#pragma once
#include "engine/core/Component.h"

// A picture that fills its parent on a screen of any shape: it grows until no edge of it is seen.
class Covers : public engine::Component {
  public:
    void OnEnabled() override { Fit(); }
    void OnMoved() override { Fit(); }

  private:
    void Fit();
};
