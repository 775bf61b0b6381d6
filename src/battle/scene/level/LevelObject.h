#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

#include <string>

// Something on a board that units turn to when they come.
class LevelObject : public engine::Component {
  public:
    std::string Name{};
    engine::Ref<engine::Object> WorldObject{};
};
