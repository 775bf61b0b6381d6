#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

// Fits a widget to the size class of the device's screen. ReScale may be called any number of times with
// the same result.
// No asset uses it yet.
class ResolutionBase : public engine::Component {
  public:
    virtual void ReScale() = 0;

    // Calls ReScale for all adapters on the object and below it, even on objects that are switched off.
    static void ReScaleBelow(const engine::Object& top);
};
