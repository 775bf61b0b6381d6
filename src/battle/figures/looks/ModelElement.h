#pragma once
#include "engine/core/Component.h"

#include <string>

// Marks a part of a unit's model, such as "weapon", for code that shows or hides such parts.
class ModelElement : public engine::Component {
  public:
    std::string Tag{};
};
