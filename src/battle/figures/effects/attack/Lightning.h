#pragma once
#include "engine/core/Component.h"

#include <glm/vec2.hpp>

// Flickers through the pictures of a sheet, 20 a second, and mirrors them after each pass.
class Lightning : public engine::Component {
  public:
    int32_t Tiles = 0;
    glm::vec2 mvOffset{0, 0.25F};  // the step on the sheet from one picture to the next

    void OnFrame() override;

  private:
    float _mfTimer = 0;
    int32_t _currentTile = 0;
};
