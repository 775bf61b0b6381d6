#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

// Floats and sways around its place, in game time.
class GUIHover : public engine::Component {
  public:
    glm::vec2 Amp{0, 0};    // units
    glm::vec2 Speed{0, 0};  // radians a second
    float RotAmp = 0;       // degrees; 0 leaves the rotation alone
    float RotSpeed = 0;

    void OnStarted() override;
    void OnFrame() override;

  private:
    glm::vec2 _origin{0, 0};
    float _originRot = 0;
};
