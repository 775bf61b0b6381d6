#pragma once
#include "gui/resolution/ResolutionBase.h"

// Destroys its object on screens that it is not meant for.
// No asset uses it yet.
class ResolutionEnabler : public ResolutionBase {
  public:
    bool Small = false, Normal = false, Big = false;

    void ReScale() override;
};
