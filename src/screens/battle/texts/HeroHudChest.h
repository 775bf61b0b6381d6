#pragma once
#include "battle/figures/units/HeroHud.h"

namespace engine {
class Label;
class Object;
}  // namespace engine

// The life of a chest, and the turns until it disappears.
class HeroHudChest : public HeroHud {
  public:
    engine::Ref<engine::Label> Life{}, Time{};
    engine::Ref<engine::Object> WarningEffect{};  // shown in the last turn

    void UpdateStats() override;
};
