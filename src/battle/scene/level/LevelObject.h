#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

#include <string>

// A point of the board to which new units may turn.
class LevelObject : public engine::Component {
  public:
    std::string Name{};
    engine::Ref<engine::Object> WorldObject{};
};
