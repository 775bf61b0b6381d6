#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

#include <vector>

// On a unit's model: what is no part of his portrait.
class PortraitDisable : public engine::Component {
  public:
    std::vector<engine::Ref<engine::Object>> DisableObjects{};
};
