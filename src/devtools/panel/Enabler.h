#pragma once
#include "engine/core/Component.h"

// A button that shows and hides its own object.
class Enabler : public engine::Component {
  public:
    void DoClick();
};
