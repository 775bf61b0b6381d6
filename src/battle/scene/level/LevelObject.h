#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

#include <string>

// Gives an object of the board a name. A new unit turns towards the object that is named in the unit's
// PointAtLevelObject.
class LevelObject : public engine::Component {
  public:
    std::string Name{};
    engine::Ref<engine::Object> WorldObject{};
};
