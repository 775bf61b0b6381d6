#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

// Makes its object float and sway around its place, in game time.
class GUIHover : public engine::Component {
  public:
    glm::vec2 Amp{0, 0};    // how far it floats, in canvas units
    glm::vec2 Speed{0, 0};  // radians a second
    float RotAmp = 0;       // degrees; 0: no rotation
    float RotSpeed = 0;

    void OnStarted() override;
    void OnFrame() override;

  private:
    glm::vec2 _origin{0, 0};
    float _originRot = 0;
};
