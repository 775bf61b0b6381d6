#pragma once
#include "engine/ui/PointerEvents.h"

// Lies behind all widgets, and passes touches to the current screen.
class PressCatcher : public engine::PointerEvents, public engine::MeansSomething {
  public:
    size_t Meaning(glm::vec2 at) const override;
    bool OnlyLeadsOn() const override;
};
