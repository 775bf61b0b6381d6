#pragma once
#include "engine/core/Component.h"

#include <string>

// Marks a part of a unit's model, for code that shows or hides such parts: "weapon".
class ModelElement : public engine::Component {
  public:
    std::string Tag{};
};
