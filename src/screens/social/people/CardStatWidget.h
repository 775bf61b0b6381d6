#pragma once
#include "engine/core/Component.h"

namespace engine {
class Label;
}

// A row of a player's profile, for one rarity: its stars, and how many cards and how many pieces of gear of
// this rarity the player has.
class CardStatWidget : public engine::Component {
  public:
    engine::Ref<engine::Label> LabelLeft{}, LabelRight{};

    void Init(int stars);
};
