#pragma once
#include "engine/core/Component.h"

// Switches a layout off shortly after it was first drawn, so that its cards can move freely.
// No asset uses it yet.
class GUICardLayoutDisabler : public engine::Component {
  public:
    void DisableLayout();
    void OnFirstDrawn() override;
};
