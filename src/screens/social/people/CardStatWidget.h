#pragma once
#include "engine/core/Component.h"

namespace engine {
class Label;
}

// A row of a player's profile: the stars of one rarity, and how many cards and pieces of gear of it he has.
class CardStatWidget : public engine::Component {
  public:
    engine::Ref<engine::Label> LabelLeft{}, LabelRight{};

    void Init(int stars);
};
