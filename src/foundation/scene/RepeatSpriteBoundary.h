#pragma once
#include "engine/core/Component.h"

// Fills the area of its sprite with copies of it, from the top right leftwards and down.
// No asset uses it yet.
class RepeatSpriteBoundary : public engine::Component {
  public:
    float gridX = 0, gridY = 0;  // tiles across and down; 0: tiles keep the size of the sprite
    void OnCreated() override;
};
