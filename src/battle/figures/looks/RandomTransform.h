#pragma once
#include "engine/core/Component.h"

// Turns its object in its plane by a random angle, and makes it up to 20% smaller, so that scorch marks
// differ.
// No asset uses it yet.
class RandomTransform : public engine::Component {
  public:
    void OnStarted() override;
};
