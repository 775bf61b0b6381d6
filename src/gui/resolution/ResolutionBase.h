#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

// Fits a widget to the size class of the device's screen. May be asked any number of times and always gives
// the same result.
class ResolutionBase : public engine::Component {
  public:
    virtual void ReScale() = 0;

    // Every adapter on the object and below it, also where it is switched off.
    static void ReScaleBelow(const engine::Object& top);
};
