#pragma once
#include "engine/core/Component.h"

#include <string>

// Marks a point of the board: "fire" where flames can spread to, "speech" where an obstacle speaks.
class GameMapObjectTag : public engine::Component {
  public:
    std::string Label{};
};
