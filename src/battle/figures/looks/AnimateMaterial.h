#pragma once
#include "engine/core/Component.h"

#include <glm/vec2.hpp>

// Moves the fine structure of a surface: water, smoke. The structure may jump at times, and moves even while
// the game is paused.
// No asset uses it yet.
class AnimateMaterial : public engine::Component {
  public:
    glm::vec2 Speed{0};     // widths of the texture a second
    float RandomTimer = 0;  // seconds between two jumps, at most; 0: none
    // After a jump the texture is up to this many seconds ahead of its even movement.
    float RandomOffsetRange = 0;

    void OnStarted() override { _offsetTimer = RandomTimer; }
    void OnFrame() override;

  private:
    float _offset = 0, _offsetTimer = 0;
};
