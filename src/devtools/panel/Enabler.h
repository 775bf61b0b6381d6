#pragma once
#include "engine/core/Component.h"

// Shows and hides its own object, when a button elsewhere calls DoClick.
class Enabler : public engine::Component {
  public:
    void DoClick();
};
