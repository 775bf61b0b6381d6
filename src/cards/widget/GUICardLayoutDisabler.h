#pragma once
#include "engine/core/Component.h"

// Freezes a layout shortly after it has been seen for the first time: from then on its cards may move freely.
class GUICardLayoutDisabler : public engine::Component {
  public:
    void DisableLayout();
    void OnFirstDrawn() override;
};
