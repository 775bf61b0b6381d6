#pragma once
#include "cards/hookins/HookIn.h"

class InjuryPanel;

// The injuries of the hero on a card, so that the player sees who needs healing.
class HookInInjuries : public HookIn {
  public:
    engine::Ref<InjuryPanel> Panel{};

    void Refresh() override;
};
