#pragma once
#include "gui/elements/GUIElement.h"

// Turns its object all the time, also while the game is paused.
class Rotate : public GUIElement {
  public:
    float Speed = 0;  // degrees a second

    void OnFrame() override;
};
