#pragma once
#include "engine/core/Upward.h"

// The guided tours through the screens.
class Lessons : public engine::Upward<Lessons> {
  public:
    virtual ~Lessons() = default;
    virtual bool WaitsInDeckEditor() const { return false; }  // the player has to go there first
};
