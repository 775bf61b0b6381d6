#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

#include <vector>

// On a unit's model: objects that its portrait does not show.
// No asset uses it yet.
class PortraitDisable : public engine::Component {
  public:
    std::vector<engine::Ref<engine::Object>> DisableObjects{};
};
