#pragma once
#include "engine/core/Component.h"

namespace engine {
class Label;
}

// Two numbers about cards of one rarity, which its stars tell.
class CardStatWidget : public engine::Component {
  public:
    engine::Ref<engine::Label> LabelLeft{}, LabelRight{};

    void Init(int stars);
};
