#pragma once
#include "cards/hookins/HookInTimed.h"

namespace engine {
class Label;
}

// How long a potion that works for a time still does.
class HookInConsumable : public HookInTimed {
  public:
    engine::Ref<engine::Label> LabelCooldown{};

    void Refresh() override;
};
