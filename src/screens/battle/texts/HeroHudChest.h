#pragma once
#include "battle/figures/units/HeroHud.h"

namespace engine {
class Label;
class Object;
}  // namespace engine

// Life of a chest, and the turns until it is gone.
class HeroHudChest : public HeroHud {
  public:
    engine::Ref<engine::Label> Life{}, Time{};
    engine::Ref<engine::Object> WarningEffect{};  // from the last turn on

    void UpdateStats() override;
};
