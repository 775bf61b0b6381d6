#pragma once
#include "cards/hookins/HookInTimed.h"

namespace engine {
class Label;
}

// Shows how long the effect of a potion still lasts.
class HookInConsumable : public HookInTimed {
  public:
    engine::Ref<engine::Label> LabelCooldown{};

    void Refresh() override;
};
