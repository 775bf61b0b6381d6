#pragma once
#include "cards/hookins/HookIn.h"

namespace engine {
class Label;
}  // namespace engine

// Covers a card's title and rules with its name in larger letters: for cards that are shown too small to be
// read.
class HookInName : public HookIn {
  public:
    engine::Ref<engine::Label> LabelName{};

    void Refresh() override;
};
