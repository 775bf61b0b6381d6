#pragma once
#include "engine/core/Component.h"

// Turns its object in its plane and makes it a little smaller, as chance has it: no two scorch marks are
// alike.
class RandomTransform : public engine::Component {
  public:
    void OnStarted() override;
};
