#pragma once
#include "engine/core/Component.h"

namespace engine {
class Label;
}

// Two numbers about the cards of one rarity, which is shown as stars.
class CardStatWidget : public engine::Component {
  public:
    engine::Ref<engine::Label> LabelLeft{}, LabelRight{};

    void Init(int stars);
};
