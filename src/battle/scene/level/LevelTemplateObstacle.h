#pragma once
#include "engine/core/Component.h"

#include <cstdint>

// An obstacle that is part of a board's model. Only the upload of models uses it: the server then sends an
// obstacle that blocks these tiles.
// No asset uses it yet.
class LevelTemplateObstacle : public engine::Component {
  public:
    int32_t PosX = 0, PosY = 0;    // the covered tile with the lowest numbers
    int32_t SizeX = 0, SizeY = 0;  // in tiles
    bool BlockLOS = false;
};
