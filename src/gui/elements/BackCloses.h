#pragma once
#include "engine/core/Component.h"
#include "gui/elements/IGUIModalScreen.h"

// For a part of a screen that covers the rest, such as "About" in the options: while it is on, back switches
// it off and leaves the screen open.
class BackCloses : public engine::Component, public IGUIModalScreen {
  public:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnSubmit() override {}
    void OnBack() override;
};
